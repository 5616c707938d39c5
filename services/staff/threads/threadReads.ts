import { orderBy, query, where, type QueryConstraint, type Transaction } from 'firebase/firestore';
import { mergeHistories, type MergedThreadEntry } from '@/services/staff/threads/threadEntries';
import {
  cleanStaffMessage,
  groupCopies,
  THREAD_COLLECTION,
  toThreadGroup,
  type StaffMessage,
  type StaffThreadGroup,
} from '@/services/staff/threads/threadRecord';
import { recordAt, recordsIn } from '@/session/places';
import { readRecord, readRecords } from '@/session/reads';
import { readDistinctTexts } from '@/values/recordShape';
import { normalizeText, type OptionalText } from '@/values/text';

/** Here `readByAdmin` is true only when every copy has been read. */
export interface AdminStaffThreadGroup extends StaffThreadGroup {
  linkedEntityType: 'task' | 'job' | 'project' | 'general';
}

export async function getStaffMessageById(messageId: OptionalText): Promise<StaffMessage | null> {
  const id = normalizeText(messageId);
  const row = id ? await readRecord(`${THREAD_COLLECTION}/${id}`) : null;
  return row && cleanStaffMessage(row);
}

/** Reads a copy inside a step of `changeRecords`. */
export async function readCopyToChange(transaction: Transaction, id: string): Promise<StaffMessage | null> {
  const stored = (await transaction.get(recordAt(`${THREAD_COLLECTION}/${id}`))).data();
  return stored ? cleanStaffMessage({ ...stored, id }) : null;
}

/** The threads with the latest activity first. */
export async function listStaffMessagesForAdmin(): Promise<AdminStaffThreadGroup[]> {
  return groupCopies(await readCopies(orderBy('updatedAt', 'desc'))).map((copies) =>
    Object.assign(toThreadGroup(copies), {
      readByAdmin: copies.every(({ readByAdmin }) => readByAdmin),
      linkedEntityType: getLinkedEntityType(copies[0]),
    }),
  );
}

/** The threads with the latest activity first. */
export async function listStaffMessagesForStaff(staffId: OptionalText): Promise<StaffThreadGroup[]> {
  const id = normalizeText(staffId);
  if (!id) return [];
  return groupCopies(await readCopies(where('staffId', '==', id), orderBy('updatedAt', 'desc'))).map(
    toThreadGroup,
  );
}

export function readCopiesOfStaff(staffId: string): Promise<StaffMessage[]> {
  return readCopies(where('staffId', '==', staffId));
}

/** The ids of all copies of a thread, the given one first. */
export async function findSiblingStaffMessageIds(
  messageId: OptionalText,
  staffId: OptionalText,
  subject: OptionalText,
): Promise<string[]> {
  const [owner, wanted] = [normalizeText(staffId), normalizeText(subject)];
  const copies = owner && wanted ? await readCopiesOfStaff(owner) : [];
  return listCopyIds(
    messageId,
    copies.filter((copy) => copy.subject === wanted).map(({ id }) => id),
  );
}

/** The messages of all copies that still exist, oldest first. */
export async function getMergedThreadHistory(
  messageId: OptionalText,
  relatedIds?: readonly string[],
): Promise<MergedThreadEntry[]> {
  const copies = await Promise.all(listCopyIds(messageId, relatedIds).map(getStaffMessageById));
  return mergeHistories(copies.flatMap((copy) => (copy ? [copy.responseHistory] : [])));
}

export function listCopyIds(messageId: OptionalText, relatedIds?: readonly string[] | null): string[] {
  return readDistinctTexts([messageId, ...(relatedIds ?? [])]);
}

async function readCopies(...constraints: QueryConstraint[]): Promise<StaffMessage[]> {
  const rows = await readRecords(query(recordsIn(THREAD_COLLECTION), ...constraints));
  return rows.map(cleanStaffMessage);
}

function getLinkedEntityType({
  taskId,
  jobId,
  projectId,
}: StaffMessage): AdminStaffThreadGroup['linkedEntityType'] {
  if (taskId) return 'task';
  if (jobId) return 'job';
  return projectId ? 'project' : 'general';
}
