import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminClientDetailsScreen() {
  return <NotBuiltYet title="The client's overview" back />;
}
