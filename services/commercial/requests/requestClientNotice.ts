import { serverTimestamp, type Transaction } from 'firebase/firestore';
import { recordAt } from '@/records/places';
import type { Row } from '@/records/storedRecords';
import { drawId } from '@/records/writes';
import type { ClientNoticeAction, ClientNotificationType } from '@/services/work/notices/noticeRecords';
import { firstText, type OptionalText, textOrNull } from '@/values/text';

export interface RequestClientNotice {
  title: string;
  message: string;
  type: ClientNotificationType;
  actionType: ClientNoticeAction;
  /** Unless given, the ids are those of the request and its project. */
  requestId?: OptionalText;
  projectId?: OptionalText;
  route?: string;
}

/**
 * Tells a request's client something in the app, if it has a client. Unlike `prepareClientNotification` it queues no
 * e-mail: a quotation has one of its own, and a renewal none.
 */
export function writeRequestClientNotice(
  transaction: Transaction,
  request: Row<'project_requests'>,
  notice: RequestClientNotice,
): void {
  const clientId = textOrNull(request.clientId);
  if (!clientId) return;
  const { title, message, type, actionType, route = null } = notice;
  const requestId = firstText(notice.requestId, request.id);
  const projectId = textOrNull(notice.projectId) ?? textOrNull(request.projectId);
  transaction.set(recordAt(`client_notifications/${drawId()}`), {
    clientId,
    companyId: firstText(request.companyId, clientId),
    title,
    message,
    body: message,
    type,
    actionType,
    requestId,
    relatedRequestId: requestId,
    projectId,
    relatedProjectId: projectId,
    jobId: null,
    relatedJobId: null,
    taskId: null,
    relatedTaskId: null,
    relatedBroadcastId: null,
    route,
    read: false,
    isRead: false,
    createdAt: serverTimestamp(),
    updatedAt: serverTimestamp(),
  });
}
