import type { Row } from '@/records/storedRecords';
import {
  type AdminFeedKind,
  type FeedEntry,
  getFirstString,
  getTimestampMs,
  LINK_FIELDS,
  normalizeStatus,
} from '@/screens/admin/notifications/feedItem';

/**
 * Returns the route of the list that a client's notice belongs to, such as the list of requests. Administrators who can't open this
 * list don't see the notice, because it can contain details such as a quotation's amount.
 */
function findListRoute(row: Row<'client_notifications'>, type: AdminFeedKind) {
  if (row.concernId || type === 'concern') return '/(admin)/(tabs)/concerns';
  if (row.clientMessageId) return '/(admin)/client-messages';
  if (row.taskId || row.jobId || row.projectId || type === 'task') return '/(admin)/(tabs)/projects';
  return row.requestId || type === 'request' ? '/(admin)/(tabs)/requests' : undefined;
}

/**
 * Describes a notice that was sent to a client. The item counts as read once the client has read it. The ids of related records are
 * left out, so that identical notices to several clients are merged into one item.
 */
export function toClientNoticeEntry(row: Row<'client_notifications'>): FeedEntry {
  const notice = toNoticeEntry(row);
  return {
    ...notice,
    id: `client-notification-${row.id}`,
    title: getFirstString(row.title, row.subject, row.heading, 'Client-side activity'),
    message: getFirstString(
      row.message,
      row.body,
      row.description,
      row.text,
      'A client-side notification was recorded.',
    ),
    createdAtMs: notice.createdAtMs || getTimestampMs(row.date),
    route: findListRoute(row, notice.type),
  };
}

export function toAdminNoticeEntry(row: Row<'admin_notifications'>): FeedEntry {
  return {
    ...toNoticeEntry(row),
    ...Object.fromEntries(LINK_FIELDS.map((link) => [link, row[link]])),
    id: row.id,
    title: getFirstString(row.title, row.subject, 'Admin notification'),
    message: getFirstString(row.message, row.body, row.description, 'Operational activity recorded.'),
    route: row.route,
    actionType: row.actionType,
    deletable: true,
  };
}

function toNoticeEntry(row: Row<'admin_notifications'>) {
  return {
    type: getKind(row),
    status: normalizeStatus(row.status) || 'new',
    // `updatedAt` comes last, so that marking a notice as read doesn't move it up in the feed.
    createdAtMs: getTimestampMs(row.createdAt, row.timestamp, row.sentAt, row.updatedAt),
    read: Boolean(row.read),
  };
}

function getKind(row: Row<'admin_notifications'>): AdminFeedKind {
  const kind = normalizeStatus(row.type, row.category, row.kind);
  const action = normalizeStatus(row.actionType);
  if (action.includes('company_member')) return 'system';
  if (kind.includes('staff') || action.includes('staff_message')) return 'staff';
  if (kind.includes('concern')) return 'concern';
  if (kind.includes('document')) return 'document';
  if (/task|schedule|project/.test(kind)) return 'task';
  return kind.includes('request') ? 'request' : 'system';
}
