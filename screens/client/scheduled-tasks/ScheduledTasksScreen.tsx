import { ClientFocusedWorkScreen } from '@/screens/client/shared/work-lists/ClientFocusedWorkScreen';

export function ScheduledTasksScreen() {
  return <ClientFocusedWorkScreen mode="scheduled_tasks" />;
}
