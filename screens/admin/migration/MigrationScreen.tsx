import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function MigrationScreen() {
  return <NotBuiltYet title="Data migration" back />;
}
