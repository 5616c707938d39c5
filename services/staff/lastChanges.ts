import { toMillis } from '@/values/storedTimes';

/** When a record was last written, in milliseconds. */
export function getLastChangeTime(record: { createdAt: Date | null; updatedAt: Date | null }): number {
  return toMillis(record.updatedAt ?? record.createdAt);
}

export function sortByLastChange<Stored extends Parameters<typeof getLastChangeTime>[0]>(records: Stored[]) {
  return records.sort((one, other) => getLastChangeTime(other) - getLastChangeTime(one));
}
