import { Redirect } from 'expo-router';
import { AdminAppAuditWorkspace } from '@/screens/admin/audit/AdminAppAuditWorkspace';
import { AUDIT_TABS, getAuditTabRoute } from '@/screens/admin/audit/auditViews';
import { useRouteParam } from '@/ui/navigation/useRouteParam';

export function AdminAppAuditTabScreen() {
  const key = useRouteParam('tab').toLowerCase();
  const tab = AUDIT_TABS.find(({ value }) => value === key);
  if (!tab || tab.value === 'overview') return <Redirect href={getAuditTabRoute('overview')} />;
  return <AdminAppAuditWorkspace tab={tab} />;
}
