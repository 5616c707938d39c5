import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ScheduledTasksScreen() {
  return <NotBuiltYet title="Scheduled activities" back />;
}
