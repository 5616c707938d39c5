import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientWorkstreamsScreen() {
  return <NotBuiltYet title="Workstreams" back />;
}
