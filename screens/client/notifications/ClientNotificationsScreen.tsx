import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientNotificationsScreen() {
  return <NotBuiltYet title="Notifications" back />;
}
