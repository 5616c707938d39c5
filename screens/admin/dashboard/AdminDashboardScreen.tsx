import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminDashboardScreen() {
  return <NotBuiltYet title="The dashboard" />;
}
