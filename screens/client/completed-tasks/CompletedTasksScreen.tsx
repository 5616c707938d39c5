import { ClientFocusedWorkScreen } from '@/screens/client/shared/work-lists/ClientFocusedWorkScreen';

export function CompletedTasksScreen() {
  return <ClientFocusedWorkScreen mode="completed_tasks" />;
}
