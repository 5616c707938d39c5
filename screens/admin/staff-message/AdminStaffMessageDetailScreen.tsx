import { AdminDesktopShell } from '@/shell/admin/AdminDesktopShell';
import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminStaffMessageDetailScreen() {
  return (
    <AdminDesktopShell title="Staff Messages">
      <NotBuiltYet title="This conversation" />
    </AdminDesktopShell>
  );
}
