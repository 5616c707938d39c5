import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminDocumentsScreen() {
  return <NotBuiltYet title="Documents" />;
}
