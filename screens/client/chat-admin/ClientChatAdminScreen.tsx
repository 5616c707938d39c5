import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientChatAdminScreen() {
  return <NotBuiltYet title="Messages" back />;
}
