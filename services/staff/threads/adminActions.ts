import { serverTimestamp, type DocumentReference, type Transaction } from 'firebase/firestore';
import { queueAppAuditEvent } from '@/company/auditEvents';
import { auth } from '@/records/connection/backend';
import type { CollaborationAttachment } from '@/records/files/attachments';
import { checkArrived } from '@/records/judgePress';
import { hasEntry, newEntry, REPEATABLE, STORED_ALREADY } from '@/records/marks';
import { recordAt } from '@/records/places';
import { Refusal } from '@/records/refusals';
import { BATCH_SIZE, changeRecords, commitInBatches } from '@/records/writes';
import { writeStaffNotice } from '@/services/communication/notices/createNotice';
import { findThreadNotices } from '@/services/communication/notices/findThreadNotices';
import { expectPresentStaff } from '@/services/staff/presentStaff';
import { STAFF_ROUTES } from '@/services/staff/staffRoutes';
import { buildAdminAction, placeLast } from '@/services/staff/threads/threadChanges';
import { createHistoryEntry, type StaffThreadEntry } from '@/services/staff/threads/threadEntries';
import { tellStaffOfAction } from '@/services/staff/threads/threadNotices';
import { getStaffMessageById, listCopyIds, readCopyToChange } from '@/services/staff/threads/threadReads';
import { THREAD_COLLECTION, type StaffMessage } from '@/services/staff/threads/threadRecord';
import { isThreadClosed, type StaffThreadStatus } from '@/services/staff/threads/threadStatus';
import { normalizeText, textOrNull, type OptionalText } from '@/values/text';

// An administrator's action on a thread applies to all its copies.

interface Copies {
  messageId: OptionalText;
  relatedIds?: readonly string[] | null;
}

export interface AdminThreadAction {
  /** From `drawTimedId`, once for each draft: then a second try stores no second entry. */
  entryId?: string;
  /** Of replies with other words that seemed to fail. */
  earlierIds?: readonly string[];
  adminUid?: OptionalText;
  adminName?: OptionalText;
  /** Without a response only the status changes. */
  response?: OptionalText;
  /** "admin_replied" when absent. */
  status?: StaffThreadStatus | null;
  /** Uploaded already. */
  attachments?: readonly CollaborationAttachment[];
  /** The copies as the page shows them: what has happened since is not undone. */
  shown?: readonly StaffMessage[];
}

/** Replies to a thread or sets its status. The staff member's notice is stored with it. */
export async function updateStaffMessageAdminAction(input: Copies & AdminThreadAction): Promise<void> {
  const ids = listCopyIds(input.messageId, input.relatedIds);
  if (ids.length === 0) throw new Refusal('Message id is required.');
  const action = createActionEntry(input);
  const answered = action.entryType === 'response' ? await getStaffMessageById(ids[0]) : null;
  if (answered?.staffId) await expectPresentStaff([answered]);
  await changeRecords(async (transaction) => {
    const copies = await writeAdminAction(transaction, ids, action, input);
    if (!copies[0]) throw new Refusal('This thread has been deleted.');
    if (action.entryType === 'status_change' && copies.every(({ status }) => status === action.status))
      return { result: null, mark: STORED_ALREADY };
    const isNew = copies.some(({ responseHistory }) => !hasEntry(responseHistory, action.id));
    if (isNew) {
      checkArrived(input.earlierIds ?? [], copies[0].responseHistory);
      for (const notice of tellStaffOfAction(copies, action)) writeStaffNotice(transaction, notice);
    }
    return { result: null, mark: newEntry(toRecord(copies[0].id), 'responseHistory', action.id) };
  });
  await markThreadNoticesRead(ids);
}

export function createActionEntry(action: AdminThreadAction): StaffThreadEntry {
  const response = normalizeText(action.response);
  const status = normalizeText(action.status) || 'admin_replied';
  return createHistoryEntry({
    id: action.entryId,
    entryType: response ? 'response' : 'status_change',
    actorRole: 'admin',
    actorId: action.adminUid,
    actorName: action.adminName,
    message: response || `Status updated to ${status}.`,
    attachments: action.attachments,
    status,
  });
}

/**
 * Adds the same entry to each copy that still exists, and returns those copies. The one with `replacedId` gives way to it,
 * unless somebody has answered. It reads first, so call it before any write.
 */
export async function writeAdminAction(
  transaction: Transaction,
  ids: readonly string[],
  given: StaffThreadEntry,
  { shown = [], replacedId }: Pick<AdminThreadAction, 'shown'> & { replacedId?: string | null },
): Promise<StaffMessage[]> {
  const found = await Promise.all(ids.map((id) => readCopyToChange(transaction, id)));
  const copies = found.filter((copy) => copy !== null).map((copy) => withoutLast(copy, replacedId));
  const missing = copies.filter(({ responseHistory }) => !hasEntry(responseHistory, given.id));
  compareWithShown(missing, shown, given);
  const action = placeLast(given, copies);
  for (const copy of missing)
    transaction.update(toRecord(copy.id), buildAdminAction(copy, action, serverTimestamp()));
  return copies;
}

function withoutLast(copy: StaffMessage, entryId: string | null | undefined): StaffMessage {
  const { responseHistory } = copy;
  const isLast = entryId && responseHistory.at(-1)?.id === entryId;
  return isLast ? { ...copy, responseHistory: responseHistory.slice(0, -1) } : copy;
}

function compareWithShown(
  copies: readonly StaffMessage[],
  shown: readonly StaffMessage[],
  action?: StaffThreadEntry,
): void {
  if (
    copies.some((copy) => shown.some((earlier) => earlier.id === copy.id && !allows(action, copy, earlier)))
  )
    throw new Refusal('This thread has changed meanwhile. Please look at it again.');
}

/** An answer may cross with another message, but a decision about the thread is about all that others have said in it. */
function allows(action: StaffThreadEntry | undefined, copy: StaffMessage, shown: StaffMessage): boolean {
  const seen = new Set(shown.responseHistory.map(({ id }) => id));
  const news = copy.responseHistory.filter(({ id }) => !seen.has(id));
  // His own last step can be stored although he never heard of it.
  if (news.length > 0 && news.every(({ actorId }) => actorId === auth.currentUser?.uid)) return true;
  return action?.entryType === 'response'
    ? copy.status === shown.status || !isThreadClosed(copy)
    : copy.responseHistory.length === shown.responseHistory.length;
}

/** The thread keeps its place in the lists. Fails when one of the copies no longer exists. */
export async function markStaffMessagesOpened(input: Copies & { adminUid?: OptionalText }): Promise<void> {
  const ids = listCopyIds(input.messageId, input.relatedIds);
  if (!ids[0]) return;
  const openedAt = serverTimestamp();
  const openedByUid = textOrNull(input.adminUid);
  await updateAll(ids.map(toRecord), { readByAdmin: true, openedAt, openedByUid });
  await markThreadNoticesRead(ids, { openedAt });
  queueAppAuditEvent({
    actorUid: openedByUid,
    entityType: 'staff_message',
    entityId: ids[0],
    actionType: 'staff_message_opened_by_admin',
    actionLabel: 'Staff message opened',
    route: STAFF_ROUTES.adminThread(ids[0]),
    summary: 'An admin opened a staff thread.',
  });
}

/**
 * Deletes all copies of a thread, unless something has been said in it that the page didn't show. The administrators'
 * notices go too; those of the staff member stay.
 */
export async function deleteStaffMessagesForAdmin(shown: readonly StaffMessage[]): Promise<void> {
  const ids = shown.map(({ id }) => id);
  const notices = await findThreadNotices('staffMessageId', ids);
  // Few threads have more than fit into one step with them.
  const first = notices.splice(0, BATCH_SIZE - ids.length);
  await changeRecords(async (transaction) => {
    const found = await Promise.all(ids.map((id) => readCopyToChange(transaction, id)));
    const copies = found.filter((copy) => copy !== null);
    compareWithShown(copies, shown);
    for (const record of [...copies.map(({ id }) => toRecord(id)), ...first]) transaction.delete(record);
    return { result: null, mark: REPEATABLE };
  });
  await commitInBatches(notices, BATCH_SIZE, (batch, notice) => batch.delete(notice));
}

/** Never fails: what it follows is stored, and must not look as if it weren't. */
export async function markThreadNoticesRead(ids: readonly string[], further?: object): Promise<void> {
  await findThreadNotices('staffMessageId', ids)
    .then((notices) => updateAll(notices, { read: true, isRead: true, ...further }))
    .catch((error: unknown) => console.warn('Mark thread notices read error:', error));
}

function updateAll(records: DocumentReference[], fields: object): Promise<void> {
  return commitInBatches(records, BATCH_SIZE, (batch, record) => batch.update(record, fields));
}

function toRecord(id: string): DocumentReference {
  return recordAt(`${THREAD_COLLECTION}/${id}`);
}
