import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminProjectsTabScreen() {
  return <NotBuiltYet title="Projects" />;
}
