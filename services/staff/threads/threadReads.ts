import { orderBy, query, where, type QueryConstraint, type Transaction } from 'firebase/firestore';
import { subscribeDocRefresh, subscribeRecentCollection } from '@/records/liveSubscriptions';
import { recordAt, recordsIn } from '@/records/places';
import { readRecord, readRecords } from '@/records/reads';
import {
  cleanStaffMessage,
  getThreadKey,
  groupCopies,
  THREAD_COLLECTION,
  toThreadGroup,
  type StaffMessage,
  type StaffThreadGroup,
} from '@/services/staff/threads/threadRecord';
import { readDistinctStrings } from '@/values/recordShape';
import { normalizeText, type OptionalText } from '@/values/text';

/** A thread in the administrators' list. `readByAdmin` is true only if all of the thread's records have been read. */
export interface AdminStaffThreadGroup extends StaffThreadGroup {
  linkedEntityType: 'task' | 'job' | 'project' | 'general';
}

export async function getStaffMessageById(messageId: OptionalText): Promise<StaffMessage | null> {
  const id = normalizeText(messageId);
  const row = id ? await readRecord(`${THREAD_COLLECTION}/${id}`) : null;
  return row && cleanStaffMessage(row);
}

/** Reads a thread record within a transaction. */
export async function readCopyToChange(transaction: Transaction, id: string): Promise<StaffMessage | null> {
  const stored = (await transaction.get(recordAt(`${THREAD_COLLECTION}/${id}`))).data();
  return stored ? cleanStaffMessage({ ...stored, id }) : null;
}

/** Returns a query for the records of all threads, most recently changed first. */
export function latestCopiesQuery() {
  return query(recordsIn(THREAD_COLLECTION), orderBy('updatedAt', 'desc'));
}

/** Returns all threads, most recently changed first. */
export async function listStaffMessagesForAdmin(): Promise<AdminStaffThreadGroup[]> {
  return groupCopies((await readRecords(latestCopiesQuery())).map(cleanStaffMessage)).map((copies) =>
    Object.assign(toThreadGroup(copies), {
      readByAdmin: copies.every(({ readByAdmin }) => readByAdmin),
      linkedEntityType: getLinkedEntityType(copies[0]),
    }),
  );
}

/** Returns a staff member's threads, most recently changed first. */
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

/** Reads all records of a thread. The given record comes first. */
export async function readThreadCopies(thread: StaffMessage): Promise<[StaffMessage, ...StaffMessage[]]> {
  if (!thread.staffId) return [thread];
  const copies = await readCopiesOfStaff(thread.staffId);
  const key = getThreadKey(thread);
  const others = copies.filter((copy) => copy.id !== thread.id && getThreadKey(copy) === key);
  return [copies.find(({ id }) => id === thread.id) ?? thread, ...others];
}

/**
 * Calls `onChange` when the thread record `id` or any other thread record of the staff member changes. Without a `staffId`, follows
 * the thread records of all staff members.
 */
export function subscribeThread(
  { id, staffId }: { id: string; staffId?: string },
  onChange: () => void,
  onError: (error: Error) => void,
) {
  const filters = [{ field: 'staffId', operator: '==', value: staffId } as const];
  const onlyLater = { skipInitial: true };
  return [
    subscribeDocRefresh(THREAD_COLLECTION, id, onChange, onError, onlyLater),
    subscribeRecentCollection(THREAD_COLLECTION, onChange, { filters, limitCount: 10 }, onError, onlyLater),
  ];
}

export function listCopyIds(messageId: OptionalText, relatedIds?: readonly string[] | null): string[] {
  return readDistinctStrings([messageId, ...(relatedIds ?? [])]);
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
