import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminClientProjectsScreen() {
  return <NotBuiltYet title="The client's projects" back />;
}
