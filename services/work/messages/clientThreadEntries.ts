import { serverTimestamp, Timestamp } from 'firebase/firestore';
import {
  type CollaborationAttachment,
  normalizeCollaborationAttachments,
} from '@/records/files/attachmentRecords';
import { type ThreadSide, toPreview } from '@/services/work/messages/clientThreadRecord';
import { normalizeText, type OptionalText, textOrNull } from '@/values/text';

export interface EntryInput {
  authorUid: OptionalText;
  authorRole: ThreadSide;
  authorName?: OptionalText;
  message: OptionalText;
  /** Uploaded already. */
  attachments?: readonly CollaborationAttachment[];
}

/** An entry as it is written. Those of replies have an id, too. */
export type NewEntry = ReturnType<typeof createEntry>;

export function createEntry({ authorUid, authorRole, authorName, message, attachments }: EntryInput) {
  return {
    authorUid: textOrNull(authorUid),
    authorRole,
    authorName: normalizeText(authorName) || (authorRole === 'admin' ? 'Tavrel Admin' : 'Client'),
    message: normalizeText(message),
    createdAt: Timestamp.now(),
    attachments: normalizeCollaborationAttachments(attachments),
  };
}

/** The fields of a thread whose last entry this is: read for the side that wrote it, unread for the other. */
export function describeLastEntry({ authorRole, authorName, message }: NewEntry) {
  return {
    readByAdmin: authorRole === 'admin',
    readByClient: authorRole !== 'admin',
    lastMessagePreview: toPreview(message),
    lastActorRole: authorRole,
    lastActorName: authorName,
    updatedAt: serverTimestamp(),
  };
}
