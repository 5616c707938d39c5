import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminClientMessagesScreen() {
  return <NotBuiltYet title="Client messages" />;
}
