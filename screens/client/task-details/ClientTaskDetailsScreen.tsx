import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientTaskDetailsScreen() {
  return <NotBuiltYet title="This activity" back />;
}
