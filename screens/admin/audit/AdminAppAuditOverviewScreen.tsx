import { AdminDesktopShell } from '@/shell/admin/AdminDesktopShell';
import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminAppAuditOverviewScreen() {
  return (
    <AdminDesktopShell title="Full App Audit">
      <NotBuiltYet title="The audit trail" />
    </AdminDesktopShell>
  );
}
