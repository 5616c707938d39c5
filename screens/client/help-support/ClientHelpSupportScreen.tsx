import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientHelpSupportScreen() {
  return <NotBuiltYet title="Help & Support" back />;
}
