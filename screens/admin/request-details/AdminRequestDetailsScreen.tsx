import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminRequestDetailsScreen() {
  return <NotBuiltYet title="This request" back />;
}
