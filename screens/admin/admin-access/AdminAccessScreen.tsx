import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminAccessScreen() {
  return <NotBuiltYet title="Administrator access" />;
}
