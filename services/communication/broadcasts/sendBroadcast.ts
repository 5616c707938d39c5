import { serverTimestamp } from 'firebase/firestore';
import { waitWhileOnline } from '@/records/connection/behindActions';
import { codeOf } from '@/records/errors';
import { uploadFile } from '@/records/files/uploads';
import { recordAt } from '@/records/places';
import { commitWrites, deliverRecord, deliverWhenOnline } from '@/records/writes';
import {
  type BroadcastRecipient,
  buildBroadcastCopy,
  buildBroadcastEvent,
  buildBroadcastNotice,
  buildBroadcastRecord,
  type ClientBroadcast,
} from '@/services/communication/broadcasts/broadcastRecords';
import { prepareNotificationEvent } from '@/services/communication/emails/emailEvents';
import { groupBy } from '@/values/groupBy';
import { mapSideBySide } from '@/values/sideBySide';

export interface BroadcastOutcome {
  reached: number;
  missing: number;
  /** The network has gone: those who came after that weren't tried. */
  isCutOff: boolean;
}

const COMPANIES_AT_ONCE = 5;

/** The ids of the events that are stored: one of them e-mails a whole company. */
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
  async function reach(recipient: BroadcastRecipient) {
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
  }
  const companies = groupBy(recipients, ({ companyId }) => companyId);
  await mapSideBySide([...companies.values()], COMPANIES_AT_ONCE, async (members) => {
    // oxlint-disable-next-line no-await-in-loop -- the first of them who is reached has the company's e-mails
    for (const member of members) await reach(member);
  });
  return outcome;
}

const now = () => ({ createdAt: serverTimestamp(), updatedAt: serverTimestamp() });

/** Stores what is for one recipient, all of it or nothing. The first of a company brings its e-mails. */
async function deliver(id: string, broadcast: ClientBroadcast, recipient: BroadcastRecipient) {
  const recordId = `${id}-${recipient.uid}`;
  const copyPath = `users/${recipient.uid}/client_documents/${recordId}` as const;
  const copy = broadcast.saveAsDocument &&
    broadcast.documentUrl !== '' && { ...buildBroadcastCopy(id, broadcast, recipient), ...now() };
  const { companyId } = recipient;
  const eventId = `${id}-${companyId}`;
  const event = mailed.has(eventId)
    ? null
    : prepareNotificationEvent(buildBroadcastEvent(id, broadcast, companyId), eventId);
  if (broadcast.sendAsNotification) {
    const notice = { ...buildBroadcastNotice(id, broadcast, recipient), createdAt: serverTimestamp() };
    await deliverRecord(`client_notifications/${recordId}`, notice, (batch) => {
      if (copy) batch.set(recordAt(copyPath), copy);
      event?.write(batch);
    });
  } else if (copy) await deliverRecord(copyPath, copy, event?.write);
  else if (event) await deliverWhenOnline(event.write);
  if (!event) return;
  mailed.add(eventId);
  await waitWhileOnline(event.queueEmails(), 'Broadcast email event queue failed:');
}
