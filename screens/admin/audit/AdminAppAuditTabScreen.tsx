import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminAppAuditTabScreen() {
  return <NotBuiltYet title="This part of the audit trail" />;
}
