import { normalizeCollaborationAttachments } from '@/session/files/attachmentRecords';
import { toDate, toMillis } from '@/values/storedTimes';

// How days, threads and teams read what is stored.

export function readStaffTime(value: unknown): Date | null {
  return toDate(toMillis(value));
}

export function readAttachments(value: unknown) {
  return Array.isArray(value) ? normalizeCollaborationAttachments(value) : [];
}

/** When a record was last written, in milliseconds. */
export function getTouchTime(record: { createdAt: Date | null; updatedAt: Date | null }): number {
  return toMillis(record.updatedAt ?? record.createdAt);
}

export function sortByTouchTime<Stored extends Parameters<typeof getTouchTime>[0]>(records: Stored[]) {
  return records.sort((one, other) => getTouchTime(other) - getTouchTime(one));
}
