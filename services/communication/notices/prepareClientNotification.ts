import { serverTimestamp, type Transaction } from 'firebase/firestore';
import { waitWhileOnline } from '@/records/connection/behindActions';
import { type Mark, newRecord } from '@/records/marks';
import { recordAt } from '@/records/places';
import { drawId } from '@/records/writes';
import type { PreparedEvent } from '@/services/communication/emails/emailEvents';
import { prepareClientNotificationEvent } from '@/services/communication/emails/noticeEvents';
import { buildClientNotice, type ClientNoticeInput } from '@/services/communication/notices/clientNotice';
import { findClientNoticeAddress } from '@/services/communication/notices/noticeRoutes';

/**
 * Prepares what a client company is told, in the app and by e-mail. It is stored together with the change that it tells
 * of: call `write` in the step of `changeRecords` and `queueEmail` after it. The step's mark keeps it from being sent twice.
 */
export function prepareClientNotification(
  notice: ClientNoticeInput,
  notificationId = drawId(),
  /** Another one for a notice that takes the place of an earlier one: that one's e-mails are out. */
  eventId = notificationId,
): PreparedNotice {
  const record = buildClientNotice(notice, serverTimestamp());
  const event = prepareClientNotificationEvent({
    ...record,
    route: findClientNoticeAddress(record),
    notificationId,
    eventId,
    companyId: record.companyId || record.clientId,
    restrictedBody: notice.restrictedBody,
    forOthers: notice.forOthers,
    payload: { ...record.metadata, documentUrl: record.documentUrl },
  });
  return prepareNotice(`client_notifications/${notificationId}`, record, event);
}

export interface PreparedNotice {
  write: (transaction: Transaction) => void;
  /** Waits for the e-mails while there is a network. */
  queueEmail: () => Promise<void>;
  /** For a step that leaves no other mark. */
  mark: Mark;
}

/** `event` is what e-mails the notice. It is stored with it, so that the e-mails can't be lost. */
export function prepareNotice(path: string, record: object, event: PreparedEvent | null): PreparedNotice {
  const reference = recordAt(path);
  return {
    write(transaction) {
      transaction.set(reference, record);
      event?.write(transaction);
    },
    queueEmail: () => queueEmails(event),
    mark: newRecord(reference),
  };
}

async function queueEmails(event: PreparedEvent | null) {
  if (event) await waitWhileOnline(event.queueEmails(), 'Email notification event queue failed:');
}
