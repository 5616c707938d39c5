import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminConcernDetailsScreen() {
  return <NotBuiltYet title="This concern" back />;
}
