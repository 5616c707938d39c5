// oxlint-disable-next-line no-restricted-imports -- here it gets its words for people
import { collection, doc, runTransaction, type Transaction } from 'firebase/firestore';
import { db } from '@/session/backend';
import { explainNoNetwork } from '@/session/errors';

// The client's usual five tries take ten seconds, for which somebody without network would wait.
const TRIES = { maxAttempts: 2 };
/** One more, for when several people change a record at once. */
const TRIES_TO_CHANGE = { maxAttempts: 3 };

/**
 * Stores writes together, or none of them. Fails without network: the client's own writes and batches would wait for
 * one, and the person who started them too. When only the answer is lost they are sent once more, so they must be such
 * that a second time changes nothing.
 */
export async function commitWrites(write: (transaction: Transaction) => void): Promise<void> {
  await runTransaction(db, async (transaction) => write(transaction), TRIES).catch(explainNoNetwork);
}

/**
 * Stores what belongs to many records, so many at once and one batch after the other: what is stored when one fails
 * stays. `finish` adds to the last batch, also when there are no records.
 */
export async function commitInBatches<Item>(
  items: readonly Item[],
  size: number,
  write: (batch: Transaction, item: Item) => void,
  finish?: (batch: Transaction) => void,
): Promise<void> {
  const count = Math.max(Math.ceil(items.length / size), finish ? 1 : 0);
  for (let index = 0; index < count; index += 1) {
    // oxlint-disable-next-line no-await-in-loop -- one after the other
    await commitWrites((batch) => {
      for (const item of items.slice(index * size, (index + 1) * size)) write(batch, item);
      if (index === count - 1) finish?.(batch);
    });
  }
}

/**
 * Changes records by what is stored at that moment, all of them or none. The step begins again when somebody else has
 * changed what it read, so it may run more than once. Fails without network.
 */
export function changeRecords<Result>(step: (transaction: Transaction) => Promise<Result>): Promise<Result> {
  return runTransaction(db, step, TRIES_TO_CHANGE).catch(explainNoNetwork);
}

/** Stores a new record; answers its id. */
export async function addRecord(collectionPath: string, fields: object): Promise<string> {
  const record = doc(collection(db, collectionPath));
  await commitWrites((transaction) => transaction.set(record, fields));
  return record.id;
}
