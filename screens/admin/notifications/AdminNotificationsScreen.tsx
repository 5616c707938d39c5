import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminNotificationsScreen() {
  return <NotBuiltYet title="The notification centre" />;
}
