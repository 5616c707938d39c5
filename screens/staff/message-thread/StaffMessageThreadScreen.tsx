import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function StaffMessageThreadScreen() {
  return <NotBuiltYet title="This conversation" back />;
}
