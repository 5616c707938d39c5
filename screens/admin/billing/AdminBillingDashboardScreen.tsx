import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminBillingDashboardScreen() {
  return <NotBuiltYet title="Billing" />;
}
