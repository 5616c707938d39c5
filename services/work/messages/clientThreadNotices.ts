import { createAdminNotice } from '@/services/work/notices/createNotice';
import type { AdminNotice } from '@/services/work/notices/noticeRecords';
import { sendClientNotification } from '@/services/work/notices/sendClientNotification';

export const CLIENT_CHAT_ROUTE = '/(client)/chat-admin';
export const ADMIN_INBOX_ROUTE = '/(admin)/client-messages';

export interface ThreadAddress {
  threadId: string;
  clientId: string;
  companyId: string;
}

export function toAdminThreadRoute(threadId: string): string {
  return `${ADMIN_INBOX_ROUTE}?id=${threadId}`;
}

export function tellAdmins(
  { threadId, clientId, companyId }: ThreadAddress,
  news: Pick<AdminNotice, 'actionType' | 'title' | 'message'>,
  noticeId: string,
) {
  const notice: AdminNotice = {
    type: 'client_message',
    ...news,
    clientId: clientId || null,
    companyId: companyId || null,
    clientMessageId: threadId,
    route: toAdminThreadRoute(threadId),
  };
  return createAdminNotice(notice, noticeId);
}

/** Tells the client in the app and by e-mail. */
export function tellClient(
  { threadId, clientId, companyId }: ThreadAddress,
  news: { title: string; body: string },
  noticeId: string,
) {
  const link = { clientMessageId: threadId, route: CLIENT_CHAT_ROUTE };
  return sendClientNotification(
    {
      clientId,
      companyId,
      ...news,
      type: 'client_message',
      actionType: 'open_client_message',
      actionLabel: 'Open Message',
      ...link,
      metadata: link,
    },
    noticeId,
  );
}

/** Once a message is stored it counts as sent, so a failure of what follows is only logged. */
export function runBehind(followUp: Promise<unknown>, failure: string): void {
  followUp.catch((error: unknown) => console.warn(failure, error));
}

export function auditOf(threadId: string) {
  return { entityType: 'client_admin_message', entityId: threadId };
}
