import { serverTimestamp, type Transaction } from 'firebase/firestore';
import { queueClientNotificationEmailEvent } from '@/services/work/emails/emailEvents';
import type {
  ClientNoticeAction,
  ClientNoticeMetadata,
  ClientNotificationType,
} from '@/services/work/notices/noticeRecords';
import { type Mark, newRecord } from '@/session/marks';
import { recordAt } from '@/session/places';
import { stripUndefined } from '@/session/stripUndefined';
import { deliverRecord, drawId } from '@/session/writes';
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
  /** The screen that the notice is about, with its group segments. The e-mail's button opens it. */
  route?: OptionalText;
  documentTitle?: OptionalText;
  documentUrl?: OptionalText;
  metadata?: ClientNoticeMetadata;
  /** What members of restricted access read in their e-mail. The notice has one text for everybody. */
  restrictedBody?: OptionalText;
}

/**
 * Tells a client company something, in the app and by e-mail. A second notice with the same id isn't sent. Returns the
 * id. A failed e-mail is only logged.
 */
export async function sendClientNotification(
  notice: ClientNoticeInput,
  notificationId = drawId(),
): Promise<string> {
  const { path, record, queueEmail } = buildNotification(notice, notificationId);
  if (await deliverRecord(path, record)) queueEmail();
  return notificationId;
}

/**
 * Prepares a notice that is stored together with the change that it tells of. Call `write` in the step of
 * `changeRecords` and `queueEmail` after it; the step's mark keeps the notice from being sent twice.
 */
export function prepareClientNotification(
  notice: ClientNoticeInput,
  notificationId = drawId(),
): PreparedNotice {
  const { path, record, queueEmail } = buildNotification(notice, notificationId);
  return prepareNotice(path, record, queueEmail);
}

export interface PreparedNotice {
  write: (transaction: Transaction) => void;
  queueEmail: () => void;
  /** For a step that leaves no other mark. */
  mark: Mark;
}

export function prepareNotice(path: string, record: object, queueEmail: () => void): PreparedNotice {
  const reference = recordAt(path);
  return {
    write: (transaction) => void transaction.set(reference, record),
    queueEmail,
    mark: newRecord(reference),
  };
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
  const queueEmail = () =>
    void queueClientNotificationEmailEvent({
      ...links,
      notificationId,
      companyId: notice.companyId || notice.clientId,
      type,
      title,
      body,
      restrictedBody: notice.restrictedBody,
      payload: { ...metadata, documentUrl },
      metadata,
    }).catch((error: unknown) => console.warn('Email notification event queue failed:', error));
  return { path: `client_notifications/${notificationId}`, record, queueEmail };
}
