import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ManageStaffScreen() {
  return <NotBuiltYet title="Staff management" />;
}
