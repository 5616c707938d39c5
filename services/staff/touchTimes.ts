import { toMillis } from '@/values/storedTimes';

/** When a record was last written, in milliseconds. */
export function getTouchTime(record: { createdAt: Date | null; updatedAt: Date | null }): number {
  return toMillis(record.updatedAt ?? record.createdAt);
}

export function sortByTouchTime<Stored extends Parameters<typeof getTouchTime>[0]>(records: Stored[]) {
  return records.sort((one, other) => getTouchTime(other) - getTouchTime(one));
}
