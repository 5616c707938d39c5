import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminTaskDetailsScreen() {
  return <NotBuiltYet title="This activity" back />;
}
