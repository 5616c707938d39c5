import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ProfileScreen() {
  return <NotBuiltYet title="Your profile" />;
}
