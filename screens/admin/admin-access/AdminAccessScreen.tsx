import { AdminDesktopShell } from '@/shell/admin/AdminDesktopShell';
import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminAccessScreen() {
  return (
    <AdminDesktopShell title="Admin Access">
      <NotBuiltYet title="Administrator access" />
    </AdminDesktopShell>
  );
}
