import { collection, doc, runTransaction, type Transaction } from 'firebase/firestore';
import { db } from '@/session/backend';
import { explainNoNetwork } from '@/session/errors';

/** The client's usual five tries take ten seconds, for which somebody without network would wait. */
const TRIES = { maxAttempts: 2 };

/**
 * Stores writes together, or none of them. Fails without network: the client's own writes and batches would wait for
 * one, and the person who started them too. When only the answer is lost they are sent once more, so they must be such
 * that a second time changes nothing.
 */
export async function commitWrites(write: (transaction: Transaction) => void): Promise<void> {
  await runTransaction(db, async (transaction) => write(transaction), TRIES).catch(explainNoNetwork);
}

/** Stores a new record; answers its id. */
export async function addRecord(collectionPath: string, fields: object): Promise<string> {
  const record = doc(collection(db, collectionPath));
  await commitWrites((transaction) => transaction.set(record, fields));
  return record.id;
}
