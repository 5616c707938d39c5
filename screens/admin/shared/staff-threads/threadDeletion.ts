import { deleteStaffMessagesForAdmin } from '@/services/staff/threads/adminActions';
import { confirmAction } from '@/shell/dialogs';
import { notifyFailure } from '@/shell/notifyFailure';

/** Asks, deletes every copy, and returns whether it did. `ofSeveral` is the question for a thread of several copies. */
export async function askAndDeleteThread(copyIds: readonly string[], ofSeveral: string): Promise<boolean> {
  const isSure = await confirmAction({
    title: 'Delete staff message',
    message: copyIds.length > 1 ? ofSeveral : 'This will remove this staff message from the admin inbox.',
    confirmText: 'Delete',
    destructive: true,
  });
  if (!isSure) return false;
  try {
    await deleteStaffMessagesForAdmin(copyIds[0], copyIds);
    return true;
  } catch (error) {
    notifyFailure(error, 'Error', 'Could not delete this staff message.', 'Delete staff message error:');
    return false;
  }
}
