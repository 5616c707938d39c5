import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function RequestDetailsScreen() {
  return <NotBuiltYet title="This request" />;
}
