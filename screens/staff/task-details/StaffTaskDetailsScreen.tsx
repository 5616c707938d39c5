import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function StaffTaskDetailsScreen() {
  return <NotBuiltYet title="This activity" back />;
}
