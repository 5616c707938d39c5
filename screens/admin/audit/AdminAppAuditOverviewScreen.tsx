import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminAppAuditOverviewScreen() {
  return <NotBuiltYet title="The audit trail" />;
}
