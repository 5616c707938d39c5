import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function StaffDashboard() {
  return <NotBuiltYet title="Your dashboard" />;
}
