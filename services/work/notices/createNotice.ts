import { serverTimestamp, type Transaction, type WithFieldValue } from 'firebase/firestore';
import type { AdminNotice, AdminNotification, StaffNotice } from '@/services/work/notices/noticeRecords';
import { recordAt } from '@/session/places';
import { stripUndefined } from '@/session/stripUndefined';
import { deliverRecord, drawId } from '@/session/writes';

// Notices to administrators and staff. Clients get theirs, with e-mails, from `prepareClientNotification`.

/** Sends a notice to all administrators. A second one with the same id isn't sent. Returns the id. */
export async function createAdminNotice(notice: AdminNotice, id = drawId()): Promise<string> {
  const record = toUnread(notice) satisfies WithFieldValue<AdminNotification>;
  await deliverRecord(`admin_notifications/${id}`, record);
  return id;
}

/** Sends a notice to one staff member. A second one with the same id isn't sent. Returns the id. */
export async function createStaffNotice(notice: StaffNotice, id = drawId()): Promise<string> {
  await deliverRecord(`staff_notifications/${id}`, toUnread(notice));
  return id;
}

/** Stores a notice together with the rest of a step of `changeRecords`, whose mark keeps it from being repeated. */
export function writeAdminNotice(transaction: Transaction, notice: AdminNotice, id = drawId()): void {
  transaction.set(recordAt(`admin_notifications/${id}`), toUnread(notice));
}

/** The same for one staff member. */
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
