import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientConcernDetailsScreen() {
  return <NotBuiltYet title="This concern" back />;
}
