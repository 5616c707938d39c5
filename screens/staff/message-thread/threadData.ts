import type { StaffIdentity } from '@/screens/staff/shared/member/useStaffMember';
import { uploadThreadFiles } from '@/screens/staff/shared/messages/sendToAdmin';
import { addStaffReplyToThread } from '@/services/staff/threads/staffReplies';
import { type MergedThreadEntry, mergeHistories } from '@/services/staff/threads/threadEntries';
import {
  findSiblingStaffMessageIds,
  getMergedThreadHistory,
  getStaffMessageById,
} from '@/services/staff/threads/threadReads';
import type { StaffMessage, StaffThreadGroup } from '@/services/staff/threads/threadRecord';
import { isThreadClosed } from '@/services/staff/threads/threadStatus';
import type { Reply } from '@/ui/chat/useReplyDraft';
import { toRecordId } from '@/values/recordIds';
import { matchesOneText } from '@/values/search';

export interface OpenThread {
  /** The copy that was opened. */
  thread: StaffMessage;
  /** The messages of all copies, oldest first. */
  history: MergedThreadEntry[];
  /** Why the history holds only this copy's messages; null when it is complete. */
  mergeError: Error | null;
}

/** Null when the copy doesn't exist. `relatedIds` are joined by commas, as in the address. */
export async function loadThread(id: string, relatedIds: string): Promise<OpenThread | null> {
  const thread = await getStaffMessageById(id);
  if (!thread) return null;
  const own = mergeHistories([thread.responseHistory]);
  try {
    const siblingIds = await findSiblingStaffMessageIds(id, thread.staffId, thread.subject);
    const merged = await getMergedThreadHistory(id, [
      ...relatedIds.split(',').map(toRecordId),
      ...siblingIds,
    ]);
    return { thread, history: merged.length > 0 ? merged : own, mergeError: null };
  } catch (error) {
    return { thread, history: own, mergeError: error as Error };
  }
}

export async function sendReply(sender: StaffIdentity, messageId: string, { id, text, files }: Reply) {
  const attachments = await uploadThreadFiles(sender.staffId, files);
  await addStaffReplyToThread({ ...sender, messageId, entryId: id, reply: text, attachments });
}

export type RailFilter = 'open' | 'resolved' | 'all';

export function filterThreads(threads: readonly StaffThreadGroup[], filter: RailFilter, search: string) {
  return threads.filter(
    (thread) =>
      (filter === 'all' || isThreadClosed(thread) === (filter === 'resolved')) &&
      matchesOneText(search, [thread.subject, thread.lastMessagePreview, thread.message]),
  );
}
