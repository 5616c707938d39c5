import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientOutputsScreen() {
  return <NotBuiltYet title="Outputs" back />;
}
