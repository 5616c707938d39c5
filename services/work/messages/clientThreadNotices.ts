import type { Transaction } from 'firebase/firestore';
import { writeAdminNotice } from '@/services/work/notices/createNotice';
import type { AdminNotice } from '@/services/work/notices/noticeRecords';
import { prepareClientNotification } from '@/services/work/notices/prepareClientNotification';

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

/** Stored together with the message, so that no lost answer keeps it from them. */
export function tellAdmins(
  transaction: Transaction,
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
  writeAdminNotice(transaction, notice, noticeId);
}

/** Prepares what the client is told in the app and by e-mail. It is stored together with the message. */
export function prepareNews(
  { threadId, clientId, companyId }: ThreadAddress,
  news: { title: string; body: string },
  noticeId: string,
) {
  const link = { clientMessageId: threadId, route: CLIENT_CHAT_ROUTE };
  return prepareClientNotification(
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

export function auditOf(threadId: string) {
  return { entityType: 'client_admin_message', entityId: threadId };
}
