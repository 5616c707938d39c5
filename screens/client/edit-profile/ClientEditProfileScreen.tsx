import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientEditProfileScreen() {
  return <NotBuiltYet title="Editing your profile" back />;
}
