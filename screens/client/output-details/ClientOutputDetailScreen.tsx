import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientOutputDetailScreen() {
  return <NotBuiltYet title="This output" back />;
}
