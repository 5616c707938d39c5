import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminStaffMessagesInboxScreen() {
  return <NotBuiltYet title="Staff messages" />;
}
