import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminClientJobsScreen() {
  return <NotBuiltYet title="The client's requests" back />;
}
