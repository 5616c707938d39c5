import { AdminDesktopShell } from '@/shell/admin/AdminDesktopShell';
import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminNotificationsScreen() {
  return (
    <AdminDesktopShell title="Notifications">
      <NotBuiltYet title="The notification centre" />
    </AdminDesktopShell>
  );
}
