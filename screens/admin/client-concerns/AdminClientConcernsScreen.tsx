import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminClientConcernsScreen() {
  return <NotBuiltYet title="The client's concerns" back />;
}
