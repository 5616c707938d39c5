import { serverTimestamp, type Transaction } from 'firebase/firestore';
import { waitWhileOnline } from '@/records/connection/behindActions';
import { type Mark, newRecord } from '@/records/marks';
import { recordAt } from '@/records/places';
import { stripUndefined } from '@/records/stripUndefined';
import { drawId } from '@/records/writes';
import type { ForOthers, PreparedEvent } from '@/services/work/emails/emailEvents';
import { prepareClientNotificationEvent } from '@/services/work/emails/noticeEvents';
import type {
  ClientNoticeAction,
  ClientNoticeMetadata,
  ClientNotificationType,
} from '@/services/work/notices/noticeRecords';
import { findClientNoticeAddress } from '@/services/work/notices/noticeRoutes';
import { normalizeText, type OptionalText } from '@/values/text';

export interface ClientNoticeInput {
  /** The client user whom the notice addresses. */
  clientId: OptionalText;
  /** His company. Without one only he can see the notice. */
  companyId?: OptionalText;
  title: string;
  body: string;
  type: ClientNotificationType;
  actionType?: ClientNoticeAction;
  actionLabel?: string;
  requestId?: OptionalText;
  projectId?: OptionalText;
  jobId?: OptionalText;
  taskId?: OptionalText;
  concernId?: OptionalText;
  relatedBroadcastId?: OptionalText;
  clientMessageId?: OptionalText;
  outputId?: OptionalText;
  /** The screen that the notice is about, with its group segments, where the ids don't say it. */
  route?: OptionalText;
  documentTitle?: OptionalText;
  documentUrl?: OptionalText;
  metadata?: ClientNoticeMetadata;
  /** What members of restricted access read in their e-mail. The notice has one text for everybody. */
  restrictedBody?: OptionalText;
  forOthers?: ForOthers | null;
}

/**
 * Prepares what a client company is told, in the app and by e-mail. It is stored together with the change that it tells
 * of: call `write` in the step of `changeRecords` and `queueEmail` after it. The step's mark keeps it from being sent twice.
 */
export function prepareClientNotification(
  notice: ClientNoticeInput,
  notificationId = drawId(),
): PreparedNotice {
  const { path, record, event } = buildNotification(notice, notificationId);
  return prepareNotice(path, record, event);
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

function buildNotification(notice: ClientNoticeInput, notificationId: string) {
  for (const field of ['clientId', 'title', 'body'] as const) {
    if (!normalizeText(notice[field])) throw new Error(`${field} is required`);
  }
  const { title, body, type } = notice;
  const metadata = stripUndefined(notice.metadata ?? {});
  const links = {
    requestId: notice.requestId || null,
    projectId: notice.projectId || null,
    jobId: notice.jobId || null,
    taskId: notice.taskId || null,
    concernId: notice.concernId || null,
    actionType: notice.actionType || null,
    route: notice.route || null,
    documentTitle: notice.documentTitle || null,
  };
  const documentUrl = notice.documentUrl || null;
  const record = {
    clientId: notice.clientId,
    companyId: notice.companyId || null,
    title,
    body,
    message: body,
    type,
    actionLabel: notice.actionLabel || null,
    ...links,
    relatedBroadcastId: notice.relatedBroadcastId || null,
    clientMessageId: notice.clientMessageId || null,
    outputId: notice.outputId || null,
    documentUrl,
    read: false,
    isRead: false,
    metadata,
    createdAt: serverTimestamp(),
    updatedAt: serverTimestamp(),
  };
  const event = prepareClientNotificationEvent({
    ...links,
    route: findClientNoticeAddress(record),
    notificationId,
    companyId: notice.companyId || notice.clientId,
    type,
    title,
    body,
    restrictedBody: notice.restrictedBody,
    forOthers: notice.forOthers,
    payload: { ...metadata, documentUrl },
    metadata,
  });
  return { path: `client_notifications/${notificationId}`, record, event };
}
