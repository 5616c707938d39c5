import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientJobOverviewScreen() {
  return <NotBuiltYet title="This work phase" back />;
}
