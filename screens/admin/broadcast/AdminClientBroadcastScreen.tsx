import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminClientBroadcastScreen() {
  return <NotBuiltYet title="Broadcasting documents" back />;
}
