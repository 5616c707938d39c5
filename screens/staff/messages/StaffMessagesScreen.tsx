import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function StaffMessagesScreen() {
  return <NotBuiltYet title="Messages" />;
}
