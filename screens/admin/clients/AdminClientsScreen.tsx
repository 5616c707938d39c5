import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminClientsScreen() {
  return <NotBuiltYet title="Clients" />;
}
