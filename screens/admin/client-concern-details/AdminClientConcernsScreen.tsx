import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminClientConcernsScreen() {
  return <NotBuiltYet title="This concern" back />;
}
