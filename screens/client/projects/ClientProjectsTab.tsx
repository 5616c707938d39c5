import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientProjectsTab() {
  return <NotBuiltYet title="Projects" />;
}
