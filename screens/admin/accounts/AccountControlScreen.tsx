import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AccountControlScreen() {
  return <NotBuiltYet title="Account Control" />;
}
