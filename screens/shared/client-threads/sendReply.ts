import { type AttachmentDraft, uploadCollaborationAttachments } from '@/records/files/attachments';
import type { ClientAdminMessage } from '@/services/communication/clientThreads/clientThreadRecord';
import {
  type ClientThreadReply,
  replyToClientAdminMessage,
} from '@/services/communication/clientThreads/clientThreadReplies';
import { reopenClientAdminMessage } from '@/services/communication/clientThreads/clientThreadSteps';
import type { Reply } from '@/ui/chat/useReplyDraft';

/** The author of a reply. `clientId` and `companyId` identify the thread's client, for the reply's notice and audit event. */
type Author = Pick<ClientThreadReply, 'authorRole' | 'authorName'> & {
  authorUid: string;
  clientId: string;
  companyId: string;
};

export function uploadThreadFiles(uploaderUid: string, companyId: string, files: readonly AttachmentDraft[]) {
  const scope = `client-admin-message-${companyId || 'general'}`;
  return uploadCollaborationAttachments({ uploaderUid, scope, files });
}

/**
 * Uploads the draft's files and adds the reply. If the page shows the thread as resolved, the reply reopens it. If a colleague has
 * resolved the thread since the page was loaded, an administrator's reply is rejected instead.
 */
export async function sendReply(thread: ClientAdminMessage, draft: Reply, author: Author): Promise<void> {
  const attachments = await uploadThreadFiles(
    author.authorUid,
    author.companyId || author.clientId,
    draft.files,
  );
  if (thread.status === 'resolved') await reopenClientAdminMessage(thread.id);
  await replyToClientAdminMessage({
    ...author,
    messageId: thread.id,
    subject: thread.subject,
    replyId: draft.id,
    earlierIds: draft.earlierIds,
    body: draft.text,
    attachments,
    onlyIfOpen: author.authorRole === 'admin' && thread.status !== 'resolved',
  });
}
