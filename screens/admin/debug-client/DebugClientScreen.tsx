import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function DebugClientScreen() {
  return <NotBuiltYet title="The integrity report" back />;
}
