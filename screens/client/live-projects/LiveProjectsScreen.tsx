import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function LiveProjectsScreen() {
  return <NotBuiltYet title="Live projects" back />;
}
