import { serverTimestamp } from 'firebase/firestore';
import { ADMIN_INBOX_ROUTE, auditOf } from '@/services/work/messages/clientThreadNotices';
import { CLIENT_THREADS, type ThreadSide } from '@/services/work/messages/clientThreadRecord';
import { type AuditEventInput, queueAppAuditEvent } from '@/session/auditEvents';
import { recordAt } from '@/session/places';
import { commitWrites } from '@/session/writes';
import { toRecordId } from '@/values/recordIds';
import { type OptionalText, textOrNull } from '@/values/text';

// None of these steps sends a notice, and without a thread's id they do nothing.

/** Also moves the thread to the top of both sides' lists. */
export function markClientAdminMessageOpened(messageId: string, side: ThreadSide): Promise<void> {
  return changeThread(
    messageId,
    side === 'admin'
      ? { readByAdmin: true, openedByAdminAt: serverTimestamp() }
      : { readByClient: true, openedByClientAt: serverTimestamp() },
  );
}

export function resolveClientAdminMessage(messageId: string, adminUid: OptionalText): Promise<void> {
  return changeThread(
    messageId,
    { status: 'resolved', resolvedAt: serverTimestamp(), resolvedBy: textOrNull(adminUid) },
    {
      actorUid: adminUid,
      actionType: 'client_message_resolved',
      actionLabel: 'Client message resolved',
      summary: 'An admin marked a client message thread as resolved.',
    },
  );
}

export function reopenClientAdminMessage(messageId: string): Promise<void> {
  return changeThread(
    messageId,
    { status: 'open' },
    {
      actionType: 'client_message_reopened',
      actionLabel: 'Client message reopened',
      summary: 'A client message thread was reopened.',
    },
  );
}

/** Deletes the thread for both sides. Its notices and files stay. */
export async function deleteClientAdminMessage(messageId: string): Promise<void> {
  const id = toRecordId(messageId);
  if (!id) return;
  await commitWrites((batch) => batch.delete(recordAt(`${CLIENT_THREADS}/${id}`)));
  audit(id, {
    actionType: 'client_message_deleted',
    actionLabel: 'Client message deleted',
    summary: 'A client message thread was deleted.',
  });
}

async function changeThread(messageId: string, fields: object, event?: AuditEventInput) {
  const id = toRecordId(messageId);
  if (!id) return;
  await commitWrites((batch) =>
    batch.update(recordAt(`${CLIENT_THREADS}/${id}`), { ...fields, updatedAt: serverTimestamp() }),
  );
  if (event) audit(id, event);
}

function audit(threadId: string, event: AuditEventInput) {
  queueAppAuditEvent({ ...event, ...auditOf(threadId), route: ADMIN_INBOX_ROUTE });
}
