import { ClientFocusedWorkScreen } from '@/screens/client/shared/work-lists/ClientFocusedWorkScreen';

export function LiveProjectsScreen() {
  return <ClientFocusedWorkScreen mode="live_projects" />;
}
