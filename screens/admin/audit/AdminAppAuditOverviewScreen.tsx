import { AdminAppAuditWorkspace } from '@/screens/admin/audit/AdminAppAuditWorkspace';
import { AUDIT_TABS } from '@/screens/admin/audit/auditViews';

export function AdminAppAuditOverviewScreen() {
  return <AdminAppAuditWorkspace tab={AUDIT_TABS[0]} />;
}
