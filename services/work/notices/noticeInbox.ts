import { collection, doc, query, serverTimestamp, where } from 'firebase/firestore';
import type {
  AdminNotice,
  NoticeLike,
  NotificationAudience,
  StaffNotice,
} from '@/services/work/notices/noticeRecords';
import { canApproveQuotation, type CommercialViewer } from '@/session/access/commercialAccess';
import { db } from '@/session/backend';
import { readRecords } from '@/session/reads';
import { stripUndefined } from '@/session/stripUndefined';
import { normalizeText, normalizeWord } from '@/session/text';
import { addRecord, commitInBatches, commitWrites } from '@/session/writes';

const COLLECTIONS: Record<NotificationAudience, string> = {
  admin: 'admin_notifications',
  staff: 'staff_notifications',
  client: 'client_notifications',
};

export function getNotificationCollectionName(audience: NotificationAudience): string {
  return COLLECTIONS[audience];
}

/** Tells all administrators something; answers the notice's id. */
export function createAdminNotice(notice: AdminNotice): Promise<string> {
  return addNotice('admin', notice);
}

/** Tells one staff member something; answers the notice's id. */
export function createStaffNotice(notice: StaffNotice): Promise<string> {
  return addNotice('staff', notice);
}

function addNotice(audience: NotificationAudience, notice: AdminNotice | StaffNotice) {
  return addRecord(COLLECTIONS[audience], {
    ...stripUndefined(notice),
    read: false,
    createdAt: serverTimestamp(),
    updatedAt: serverTimestamp(),
  });
}

export async function markNotificationOpened(audience: NotificationAudience, noticeId: unknown) {
  const id = normalizeText(noticeId);
  if (!id) return;
  const marks = { read: true, isRead: true, openedAt: serverTimestamp(), updatedAt: serverTimestamp() };
  await commitWrites((batch) => batch.update(doc(db, COLLECTIONS[audience], id), marks));
}

export async function deleteNotification(audience: NotificationAudience, noticeId: unknown) {
  const id = normalizeText(noticeId);
  if (id) await commitWrites((batch) => batch.delete(doc(db, COLLECTIONS[audience], id)));
}

/** The database takes no more than 500 writes at once. */
const BATCH_SIZE = 450;

/** Empties an inbox: the notices with that value in that field, or all of the audience's when neither is named. */
export async function deleteAllNotificationsForAudience(
  audience: NotificationAudience,
  ...owner: [] | [field: string, value: string | null | undefined]
) {
  const inbox = collection(db, COLLECTIONS[audience]);
  const [field, value] = owner.map(normalizeText);
  // A user whose id isn't known yet must not delete everybody's notices.
  if (owner.length > 0 && !(field && value))
    throw new Error('It is not clear whose notifications to delete.');
  const notices = await readRecords(field ? query(inbox, where(field, '==', value)) : inbox);
  await commitInBatches(notices, BATCH_SIZE, (batch, { id }) => batch.delete(doc(inbox, id)));
}

/** What makes two notices the same for whoever reads them. */
export function getNotificationDedupeKey(notice: NoticeLike): string {
  const parts = [
    notice.type || notice.actionType,
    notice.taskId || notice.relatedTaskId,
    notice.requestId || notice.relatedRequestId,
    notice.projectId || notice.relatedProjectId,
    notice.concernId || notice.relatedConcernId,
    notice.title,
    normalizeText(notice.message || notice.body).slice(0, 80),
  ].map(normalizeText);
  return parts.some(Boolean) ? parts.join('|') : normalizeText(notice.id);
}

/** Each notice once: the first one stays. */
export function dedupeNotifications<Notice extends NoticeLike>(notices: readonly Notice[]): Notice[] {
  const seen = new Set<string>();
  return notices.filter((notice) => {
    const key = getNotificationDedupeKey(notice);
    return !seen.has(key) && seen.add(key);
  });
}

const CLIENT_TASK_TYPES = new Set([
  'task',
  'task_update',
  'schedule_update',
  'task_created',
  'task_updated',
  'task_rescheduled',
  'task_completed',
  'task_deleted',
  'job_update',
  'job_status',
]);
const CLIENT_QUOTATION_TYPES = new Set(['quotation', 'quotation_sent', 'quotation_update']);
const CLIENT_REQUEST_TYPES = new Set([
  'request',
  'request_proposal',
  'request_proposal_accepted',
  'request_proposal_declined',
]);

export function isClientTaskNotificationType(type: unknown): boolean {
  return CLIENT_TASK_TYPES.has(normalizeWord(type));
}

export function isClientQuotationNotificationType(type: unknown): boolean {
  return CLIENT_QUOTATION_TYPES.has(normalizeWord(type));
}

export function isClientRequestNotificationType(type: unknown): boolean {
  return CLIENT_REQUEST_TYPES.has(normalizeWord(type));
}

/** Lower numbers come first: what is unread, then what waits for the client. */
export function getClientNotificationPriorityRank(notice: NoticeLike): number {
  const type = normalizeWord(notice.type);
  const action = normalizeWord(notice.actionType);
  const kinds = [
    type === 'concern_update',
    CLIENT_QUOTATION_TYPES.has(type) || action === 'open_quotation',
    CLIENT_REQUEST_TYPES.has(type) || action === 'open_request',
    type === 'output_released' || action === 'open_output',
    CLIENT_TASK_TYPES.has(type) || action === 'open_task',
    type === 'document' || type === 'broadcast' || action === 'open_documents',
    type === 'project' || type === 'job' || action === 'open_projects',
    true,
  ];
  return kinds.indexOf(true) - (notice.read || notice.isRead ? 0 : 50);
}

const HIDDEN_QUOTATION = 'A quotation update is available. Open the service details for the latest status.';

/** The notice as this client may read it: a quotation's amount stands in its text, and a notice has one text for all. */
export function hideQuotationText<Notice extends NoticeLike>(
  notice: Notice,
  viewer: CommercialViewer | null | undefined,
): Notice {
  if (canApproveQuotation(viewer) || !isClientQuotationNotificationType(notice.type)) return notice;
  return {
    ...notice,
    message: HIDDEN_QUOTATION,
    body: HIDDEN_QUOTATION,
    actionType: 'open_request',
    actionLabel: 'Open Service Details',
  };
}
