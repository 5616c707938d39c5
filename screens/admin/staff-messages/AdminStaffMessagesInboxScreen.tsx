import { AdminDesktopShell } from '@/shell/admin/AdminDesktopShell';
import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminStaffMessagesInboxScreen() {
  return (
    <AdminDesktopShell title="Staff Messages">
      <NotBuiltYet title="Staff messages" />
    </AdminDesktopShell>
  );
}
