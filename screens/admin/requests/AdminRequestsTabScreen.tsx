import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminRequestsTabScreen() {
  return <NotBuiltYet title="Requests" />;
}
