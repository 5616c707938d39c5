import { deleteStaffMessagesForAdmin } from '@/services/staff/threads/adminActions';
import type { StaffMessage } from '@/services/staff/threads/threadRecord';
import { askAndDelete } from '@/ui/dialogs/askAndDelete';

/** Deletes every copy of a thread. `ofSeveral` is the question when there are several. */
export function askAndDeleteThread(copies: readonly StaffMessage[], ofSeveral: string): Promise<boolean> {
  return askAndDelete({
    title: 'Delete staff message',
    message: copies.length > 1 ? ofSeveral : 'This will remove this staff message from the admin inbox.',
    run: () => deleteStaffMessagesForAdmin(copies),
    failed: ['Error', 'Could not delete this staff message.'],
    logAs: 'Delete staff message error:',
  });
}
