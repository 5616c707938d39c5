import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminJobDetailsScreen() {
  return <NotBuiltYet title="This project task" back />;
}
