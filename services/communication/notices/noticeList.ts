import { canApproveQuotation, type CommercialViewer } from '@/company/access/commercialAccess';
import type { NoticeLike } from '@/services/communication/notices/noticeRecords';
import { keepFirstOfEach } from '@/values/listOrder';
import { lookUp } from '@/values/lookUp';
import { readFields } from '@/values/recordShape';
import { readClientDate } from '@/values/shownDates';
import { firstText, normalizeText, normalizeWord } from '@/values/text';

// How people see their notices: each once, what waits for them first, and amounts only with the right to them.

/** Notices have the mark under two names, older ones under only one of them. */
export function isNotificationRead({ read, isRead }: NoticeLike): boolean {
  return read === true || isRead === true;
}

export function isNotificationUnread(notice: NoticeLike): boolean {
  return !isNotificationRead(notice);
}

/** A key that is the same for notices that read alike. */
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

/** Leaves out repeated notices and keeps the first of them. */
export function dedupeNotifications<Notice extends NoticeLike>(notices: readonly Notice[]): Notice[] {
  return keepFirstOfEach(notices, getNotificationDedupeKey);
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
  return kinds.indexOf(true) - (isNotificationRead(notice) ? 0 : 50);
}

/** Older notices were written in administrators' words. Their titles were the app's own. */
const OLDER_TITLES: Record<string, string> = {
  'Quotation Sent': 'Quote Sent',
  'Quotation Updated': 'Quote Updated',
  'Proposal & Quotation Sent': 'Proposal & Quote Sent',
  'Proposal & Quotation Updated': 'Proposal & Quote Updated',
  'Concern Raised by Tavrel': 'Issue Raised by Tavrel',
  'Concern Acknowledged': 'Issue Acknowledged',
  'Concern Resolved': 'Issue Resolved',
  'Concern Update': 'Issue Update',
  'Concern Updated': 'Issue Updated',
  'Job updated': 'A work phase was updated',
  'Task updated': 'A work activity was updated',
};
/** The title of the request follows, which stays as it was typed. */
const OLDER_QUOTATION = /^Your quotation for (?=[^]* has been sent\. Amount: )/;

function reword<Notice extends NoticeLike>(notice: Notice): Notice {
  const { type, title, message, body } = notice;
  // An administrator has typed all of it.
  if (type === 'broadcast' || type === 'document') return notice;
  const newTitle = lookUp(OLDER_TITLES, normalizeText(title));
  if (!newTitle && !isClientQuotationNotificationType(type)) return notice;
  const text = firstText(message, body).replace(OLDER_QUOTATION, 'Your quote for ');
  return { ...notice, title: newTitle ?? title, message: text };
}

const HIDDEN_QUOTATION = 'A quote update is available. Open the service details for the latest status.';

/**
 * The notice as this client may read it, in clients' words, or null. A quotation's amount is part of the text, which is the
 * same for all members. What is e-mailed only to those who see amounts, like news of a bill, would lead the others to a page
 * that says nothing of it.
 */
export function showNoticeTo<Notice extends NoticeLike>(
  viewer: CommercialViewer | null | undefined,
  stored: Notice,
): Notice | null {
  const notice = reword(stored);
  if (canApproveQuotation(viewer)) return notice;
  if (!isClientQuotationNotificationType(notice.type)) {
    return readFields(notice.metadata).emailVisibility === 'full_access_only' ? null : notice;
  }
  return {
    ...notice,
    message: HIDDEN_QUOTATION,
    body: HIDDEN_QUOTATION,
    actionType: 'open_request',
    actionLabel: 'Open Service Details',
  };
}

/**
 * A client's notices as he may read them, in the screen's order and without repeats. Repeats are dropped last: dropped
 * earlier, one that he has read could hide a new one.
 */
export function prepareClientNotices<Notice extends NoticeLike>(
  notices: readonly Notice[],
  viewer: CommercialViewer | null | undefined,
  order: (notices: Notice[]) => Notice[],
): Notice[] {
  return dedupeNotifications(order(notices.flatMap((notice) => showNoticeTo(viewer, notice) ?? [])));
}

/** Newest first. */
export function orderInbox<Notice extends NoticeLike & { id: string }>(notices: readonly Notice[]): Notice[] {
  return notices
    .map((notice) => ({
      notice,
      time: (readClientDate(notice.createdAt) ?? readClientDate(notice.updatedAt))?.getTime() ?? 0,
    }))
    .sort((one, other) => other.time - one.time || one.notice.id.localeCompare(other.notice.id))
    .map(({ notice }) => notice);
}

/** How many rows of his inbox a client hasn't read. */
export function countUnreadNotices(
  notices: readonly (NoticeLike & { id: string })[],
  viewer: CommercialViewer | null | undefined,
): number {
  return prepareClientNotices(notices, viewer, orderInbox).filter(isNotificationUnread).length;
}
