import { serverTimestamp } from 'firebase/firestore';
import {
  type BroadcastRecipient,
  buildBroadcastCopy,
  buildBroadcastEvent,
  buildBroadcastNotice,
  buildBroadcastRecord,
  type ClientBroadcast,
} from '@/services/work/broadcasts/broadcastRecords';
import { queueNotificationEvent } from '@/services/work/emails/emailEvents';
import { uploadFile } from '@/session/files/uploads';
import { recordAt } from '@/session/places';
import { commitWrites, deliverRecord } from '@/session/writes';
import { mapSideBySide } from '@/values/sideBySide';

export interface BroadcastOutcome {
  /** How many notices or copies were written, whichever number is higher. */
  reached: number;
  /** The recipients whose notice or copy could not be written. */
  failed: number;
}

const RECIPIENTS_AT_ONCE = 5;

/**
 * "{broadcast}/{company}": one event e-mails the whole company, so neither a second member nor a second try queues
 * another.
 */
const mailed = new Set<string>();

/** Stores a broadcast's file and returns its address. */
export async function uploadBroadcastFile(file: { name: string; uri: string; mimeType: string | null }) {
  const { downloadURL } = await uploadFile({
    folder: 'broadcasts',
    name: file.name,
    fileUri: file.uri,
    mimeType: file.mimeType,
    policy: 'broadcast_document',
    underscoreFor: 'character',
  });
  return downloadURL;
}

/**
 * Fails when the broadcast's record can't be written, before anybody is told. One recipient's failure doesn't stop the
 * others. A second try with the same id adds only what is missing.
 */
export async function sendBroadcast(
  id: string,
  broadcast: ClientBroadcast,
  recipients: readonly BroadcastRecipient[],
): Promise<BroadcastOutcome> {
  const times = { createdAt: serverTimestamp(), updatedAt: serverTimestamp() };
  await commitWrites((batch) =>
    batch.set(recordAt(`client_broadcasts/${id}`), {
      ...buildBroadcastRecord(broadcast, recipients),
      ...times,
    }),
  );

  const count = { notices: 0, copies: 0, failed: 0 };
  async function deliver(recipient: BroadcastRecipient) {
    const recordId = `${id}-${recipient.uid}`;
    if (broadcast.sendAsNotification) {
      const notice = { ...buildBroadcastNotice(id, broadcast, recipient), createdAt: times.createdAt };
      await deliverRecord(`client_notifications/${recordId}`, notice);
      count.notices += 1;
    }
    mailOnce(id, broadcast, recipient.companyId);
    if (broadcast.saveAsDocument && broadcast.documentUrl) {
      const copy = { ...buildBroadcastCopy(id, broadcast, recipient), ...times };
      await deliverRecord(`users/${recipient.uid}/client_documents/${recordId}`, copy);
      count.copies += 1;
    }
  }

  await mapSideBySide(recipients, RECIPIENTS_AT_ONCE, (recipient) =>
    deliver(recipient).catch((error: unknown) => {
      console.warn('Broadcast failed for client:', recipient.uid, error);
      count.failed += 1;
    }),
  );
  return { reached: Math.max(count.notices, count.copies), failed: count.failed };
}

function mailOnce(id: string, broadcast: ClientBroadcast, companyId: string) {
  const key = `${id}/${companyId}`;
  if (mailed.has(key)) return;
  mailed.add(key);
  queueNotificationEvent(buildBroadcastEvent(id, broadcast, companyId)).catch((error: unknown) =>
    console.warn('Broadcast email event queue failed:', error),
  );
}
