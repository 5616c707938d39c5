import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientActivityTrackerScreen() {
  return <NotBuiltYet title="The activity tracker" back />;
}
