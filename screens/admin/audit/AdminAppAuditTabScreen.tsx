import { AdminDesktopShell } from '@/shell/admin/AdminDesktopShell';
import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminAppAuditTabScreen() {
  return (
    <AdminDesktopShell title="Full App Audit">
      <NotBuiltYet title="This part of the audit trail" />
    </AdminDesktopShell>
  );
}
