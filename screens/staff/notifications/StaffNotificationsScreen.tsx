import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function StaffNotificationsScreen() {
  return <NotBuiltYet title="Notifications" />;
}
