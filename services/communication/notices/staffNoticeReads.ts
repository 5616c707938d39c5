import { query, where } from 'firebase/firestore';
import { subscribeRecentCollection } from '@/records/liveSubscriptions';
import { recordsIn } from '@/records/places';
import { readRecords } from '@/records/reads';
import type { Row } from '@/records/storedRecords';
import { sortNewestFirst } from '@/values/listOrder';
import { toMillis } from '@/values/storedTimes';

const INBOX = 'staff_notifications';

/** Returns all stored notices of a staff member, newest first. The app sorts them, so that the query needs no index. */
export async function readStaffNotices(staffId: string): Promise<Row<typeof INBOX>[]> {
  const notices = await readRecords(query(recordsIn(INBOX), where('staffId', '==', staffId)));
  return sortNewestFirst(notices, ({ createdAt }) => toMillis(createdAt));
}

/** Calls `onChange` whenever the staff member's most recent notices change, but not when they are first loaded. */
export function subscribeStaffNotices(
  staffId: string,
  onChange: () => void,
  onError?: (error: Error) => void,
) {
  return subscribeRecentCollection(
    INBOX,
    onChange,
    { filters: [{ field: 'staffId', operator: '==', value: staffId }], limitCount: 40 },
    onError,
    { skipInitial: true },
  );
}
