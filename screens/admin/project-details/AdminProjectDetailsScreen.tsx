import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminProjectDetailsScreen() {
  return <NotBuiltYet title="This project" back />;
}
