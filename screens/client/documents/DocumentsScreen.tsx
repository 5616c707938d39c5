import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function DocumentsScreen() {
  return <NotBuiltYet title="Files & Reports" />;
}
