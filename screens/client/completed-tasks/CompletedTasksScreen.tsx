import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function CompletedTasksScreen() {
  return <NotBuiltYet title="Completed activities" back />;
}
