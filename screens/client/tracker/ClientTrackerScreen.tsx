import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientTrackerScreen() {
  return <NotBuiltYet title="The tracker" back />;
}
