import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ProjectDetailsScreen() {
  return <NotBuiltYet title="This project" back />;
}
