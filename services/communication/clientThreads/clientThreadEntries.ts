import {
  type CollaborationAttachment,
  normalizeCollaborationAttachments,
} from '@/records/files/attachmentRecords';
import type { WriteTime } from '@/records/writeTime';
import { type ThreadSide, toPreview } from '@/services/communication/clientThreads/clientThreadRecord';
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

export function createEntry(input: EntryInput, createdAt = new Date()) {
  const { authorUid, authorRole, authorName, message, attachments } = input;
  return {
    authorUid: textOrNull(authorUid),
    authorRole,
    authorName: normalizeText(authorName) || (authorRole === 'admin' ? 'Tavrel Admin' : 'Client'),
    message: normalizeText(message),
    createdAt,
    attachments: normalizeCollaborationAttachments(attachments),
  };
}

/** The fields of a thread whose last entry this is: read for the side that wrote it, unread for the other. */
export function describeLastEntry({ authorRole, authorName, message }: NewEntry, now: WriteTime) {
  return {
    readByAdmin: authorRole === 'admin',
    readByClient: authorRole !== 'admin',
    lastMessagePreview: toPreview(message),
    lastActorRole: authorRole,
    lastActorName: authorName,
    updatedAt: now,
  };
}

interface ThreadOwner {
  clientId: string;
  companyId: string;
  clientName: string;
  clientEmail: string;
  subject: string;
}

export function buildThread(thread: ThreadOwner, opening: NewEntry, now: WriteTime) {
  return {
    ...thread,
    message: opening.message,
    status: opening.authorRole === 'admin' ? 'admin_replied' : 'open',
    priority: 'normal',
    responseHistory: [opening],
    attachments: opening.attachments,
    ...describeLastEntry(opening, now),
    createdAt: now,
  };
}

/** What a reply changes, besides the history that it is added to. */
export function buildReply(entry: NewEntry, now: WriteTime) {
  return {
    status: entry.authorRole === 'admin' ? 'admin_replied' : 'awaiting_admin',
    ...describeLastEntry(entry, now),
  };
}
