import type { Row } from '@/records/storedRecords';
import { type AppAuditFeedItem, findLatestTime, routeTo } from '@/screens/admin/audit/auditItem';
import type { ClientAdminMessage } from '@/services/communication/clientThreads/clientThreadRecord';
import { describeSubject } from '@/services/staff/followUps/followUpSubject';
import type { StaffMessage } from '@/services/staff/threads/threadRecord';
import type { ConcernLike } from '@/services/work/concerns/concernRecord';
import { firstText, normalizeText, normalizeWord } from '@/values/text';

export function isOpenConcern({ status }: ConcernLike): boolean {
  return !['resolved', 'closed', 'completed'].includes(normalizeWord(status));
}

export function toConcernItem(concern: Row<'client_concerns'>, tab: 'client' | 'admin'): AppAuditFeedItem {
  const clientName = firstText(concern.clientName, concern.userName, concern.submittedByName);
  return {
    id: `${tab}-concern-${concern.id}`,
    tab,
    title: firstText(concern.subject, concern.title, concern.reason, 'Concern'),
    subtitle: firstText(concern.message, 'Open concern requires follow-up'),
    meta: clientName || 'Concern',
    tone: 'warning',
    route: routeTo('concerns', concern.id),
    clientName,
    occurredAt: findLatestTime(concern.updatedAt, concern.createdAt),
  };
}

const NOTICES = {
  admin: {
    title: 'Admin notification',
    subtitle: 'Unread admin alert',
    meta: 'Notifications inbox',
    route: '/(admin)/notifications',
  },
  client: {
    title: 'Client notification',
    subtitle: 'Unread client-facing notification',
    meta: 'Client notifications',
    route: '/(admin)/(tabs)/requests',
  },
};

export function toNoticeItem(
  notice: Row<'admin_notifications' | 'client_notifications'>,
  tab: keyof typeof NOTICES,
): AppAuditFeedItem {
  const { title, subtitle, meta, route } = NOTICES[tab];
  return {
    id: `${tab}-notification-${notice.id}`,
    tab,
    title: firstText(notice.title, title),
    subtitle: firstText(notice.message, subtitle),
    meta,
    tone: 'info',
    route,
    occurredAt: findLatestTime(notice.createdAt),
  };
}

export function toStaffThreadItem(thread: StaffMessage): AppAuditFeedItem {
  return {
    id: `staff-message-${thread.id}`,
    tab: 'staff',
    title: describeSubject(firstText(thread.subject, thread.staffName, 'Staff message')),
    subtitle: firstText(thread.lastMessagePreview, thread.message, 'Operational staff inbox thread'),
    meta: thread.readByAdmin ? 'Reviewed staff thread' : 'Unread staff thread',
    tone: thread.readByAdmin ? 'info' : 'warning',
    route: routeTo('staff-messages', thread.id),
    staffName: normalizeText(thread.staffName),
    occurredAt: findLatestTime(thread.updatedAt, thread.createdAt, thread.lastMessageAt),
  };
}

export function toClientThreadItem(thread: ClientAdminMessage): AppAuditFeedItem {
  const clientName = firstText(thread.clientName, thread.clientEmail);
  return {
    id: `client-message-${thread.id}`,
    tab: 'client',
    title: firstText(thread.subject, thread.lastMessagePreview, thread.message, 'Client message'),
    subtitle: firstText(thread.lastMessagePreview, thread.message, 'Open this conversation.'),
    meta: `${clientName || 'Client'} | ${thread.status === 'resolved' ? 'Resolved' : 'Open'}`,
    tone: thread.readByAdmin ? 'info' : 'warning',
    route: '/(admin)/client-messages',
    clientName,
    occurredAt: findLatestTime(thread.updatedAt, thread.createdAt),
  };
}
