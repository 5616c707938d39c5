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
import { waitWhileOnline } from '@/session/behindActions';
import { codeOf } from '@/session/errors';
import { uploadFile } from '@/session/files/uploads';
import { recordAt } from '@/session/places';
import { commitWrites, deliverRecord } from '@/session/writes';
import { mapSideBySide } from '@/values/sideBySide';

export interface BroadcastOutcome {
  reached: number;
  missing: number;
  /** The network has gone: those who came after that weren't tried. */
  isCutOff: boolean;
}

const RECIPIENTS_AT_ONCE = 5;

/** "{broadcast}/{company}": one event e-mails the whole company, whoever of it is reached first. */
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
 * others. A second try with the same id reaches only those who are missing.
 */
export async function sendBroadcast(
  id: string,
  broadcast: ClientBroadcast,
  recipients: readonly BroadcastRecipient[],
): Promise<BroadcastOutcome> {
  await commitWrites((batch) =>
    batch.set(recordAt(`client_broadcasts/${id}`), {
      ...buildBroadcastRecord(broadcast, recipients),
      ...now(),
    }),
  );

  const outcome: BroadcastOutcome = { reached: 0, missing: 0, isCutOff: false };
  await mapSideBySide(recipients, RECIPIENTS_AT_ONCE, async (recipient) => {
    const isReached =
      !outcome.isCutOff &&
      (await deliver(id, broadcast, recipient).then(
        () => true,
        (error: unknown) => {
          console.warn('Broadcast failed for client:', recipient.uid, error);
          if (codeOf(error) === 'unavailable') outcome.isCutOff = true;
          return false;
        },
      ));
    outcome[isReached ? 'reached' : 'missing'] += 1;
  });
  return outcome;
}

const now = () => ({ createdAt: serverTimestamp(), updatedAt: serverTimestamp() });

/** Stores what is for one recipient, all of it or nothing, and e-mails his company. */
async function deliver(id: string, broadcast: ClientBroadcast, recipient: BroadcastRecipient) {
  const recordId = `${id}-${recipient.uid}`;
  const copyPath = `users/${recipient.uid}/client_documents/${recordId}` as const;
  const copy = broadcast.saveAsDocument &&
    broadcast.documentUrl !== '' && { ...buildBroadcastCopy(id, broadcast, recipient), ...now() };
  if (broadcast.sendAsNotification) {
    const notice = { ...buildBroadcastNotice(id, broadcast, recipient), createdAt: serverTimestamp() };
    await deliverRecord(`client_notifications/${recordId}`, notice, (batch) => {
      if (copy) batch.set(recordAt(copyPath), copy);
    });
  } else if (copy) await deliverRecord(copyPath, copy);
  await mailOnce(id, broadcast, recipient.companyId);
}

async function mailOnce(id: string, broadcast: ClientBroadcast, companyId: string) {
  const key = `${id}/${companyId}`;
  if (mailed.has(key)) return;
  mailed.add(key);
  const queued = queueNotificationEvent(buildBroadcastEvent(id, broadcast, companyId));
  await waitWhileOnline(queued, 'Broadcast email event queue failed:');
}
