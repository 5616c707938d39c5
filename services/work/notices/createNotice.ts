import { serverTimestamp, type Transaction, type WithFieldValue } from 'firebase/firestore';
import { recordAt } from '@/records/places';
import { stripUndefined } from '@/records/stripUndefined';
import { drawId } from '@/records/writes';
import type { AdminNotice, AdminNotification, StaffNotice } from '@/services/work/notices/noticeRecords';

// Notices to administrators and staff are stored in the same step as what they tell of. Clients get theirs, with e-mails, from
// `prepareClientNotification`.

/** Tells all administrators. */
export function writeAdminNotice(transaction: Transaction, notice: AdminNotice, id = drawId()): void {
  const record = toUnread(notice) satisfies WithFieldValue<AdminNotification>;
  transaction.set(recordAt(`admin_notifications/${id}`), record);
}

/** Tells one staff member. */
export function writeStaffNotice(transaction: Transaction, notice: StaffNotice, id = drawId()): void {
  transaction.set(recordAt(`staff_notifications/${id}`), toUnread(notice));
}

function toUnread<Notice extends AdminNotice | StaffNotice>(notice: Notice) {
  return {
    ...stripUndefined(notice),
    read: false,
    createdAt: serverTimestamp(),
    updatedAt: serverTimestamp(),
  };
}
