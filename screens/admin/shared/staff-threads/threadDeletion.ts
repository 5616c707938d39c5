import { deleteStaffMessagesForAdmin } from '@/services/staff/threads/adminActions';
import type { StaffMessage } from '@/services/staff/threads/threadRecord';
import { confirmAction } from '@/ui/dialogs/dialogs';
import { notifyFailure } from '@/ui/dialogs/notifyFailure';

/** Asks, deletes every copy, and returns whether it did. `ofSeveral` is the question for a thread of several copies. */
export async function askAndDeleteThread(
  copies: readonly StaffMessage[],
  ofSeveral: string,
): Promise<boolean> {
  const isSure = await confirmAction({
    title: 'Delete staff message',
    message: copies.length > 1 ? ofSeveral : 'This will remove this staff message from the admin inbox.',
    confirmText: 'Delete',
    destructive: true,
  });
  if (!isSure) return false;
  try {
    await deleteStaffMessagesForAdmin(copies);
    return true;
  } catch (error) {
    notifyFailure(error, 'Error', 'Could not delete this staff message.', 'Delete staff message error:');
    return false;
  }
}
