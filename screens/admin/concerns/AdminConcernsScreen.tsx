import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminConcernsScreen() {
  return <NotBuiltYet title="Concerns" />;
}
