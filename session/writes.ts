import {
  doc,
  // oxlint-disable-next-line no-restricted-imports -- here it gets its words for people
  runTransaction,
  type Transaction,
  type TransactionOptions,
} from 'firebase/firestore';
// oxlint-disable-next-line no-restricted-imports -- for its transactions
import { db } from '@/session/backend';
import { codeOf, explainNoNetwork } from '@/session/errors';
import { type Mark, newRecord, REPEATABLE } from '@/session/marks';
import { recordAt, recordsIn } from '@/session/places';

// What somebody waits for fails without network: the client's own writes and batches would wait for one, and he with
// them. And every write can be stored while its answer is lost, whereupon the client tries it again.

// The client's usual five tries take ten seconds, for which somebody without network would wait.
const TRIES = { maxAttempts: 2 };
/** One more, for when several people change a record at once. */
const TRIES_TO_CHANGE = { maxAttempts: 3 };
/** The pauses between them grow to a minute. */
const ENDLESS_TRIES = { maxAttempts: Infinity };

/** The id of a record or entry that is yet to be stored. A form draws it once, so that a second press makes no twin. */
export function drawId(): string {
  return doc(recordsIn('ids')).id;
}

export interface StepOutcome<Result> {
  result: Result;
  mark: Mark | typeof REPEATABLE;
}

/**
 * Changes records by what is stored at that moment, all of them or none. The step begins again when somebody else has
 * changed what it read, so it does nothing but read and write. Once the mark of an earlier run is found it isn't run
 * again, and that run's result is the answer.
 */
export async function changeRecords<Result>(
  step: (transaction: Transaction) => Promise<StepOutcome<Result>>,
): Promise<Result> {
  const runs: StepOutcome<Result>[] = [];
  let storedRun: StepOutcome<Result> | undefined;

  async function run(transaction: Transaction) {
    storedRun = await findStoredRun(transaction, runs);
    // Ends the transaction here: confirming what it has read could only fail.
    if (storedRun) throw new Error('Stored already.');
    const outcome = await step(transaction);
    runs.unshift(outcome);
    return outcome.result;
  }

  try {
    return await runTransaction(db, run, TRIES_TO_CHANGE);
  } catch (error) {
    return storedRun ? storedRun.result : explainNoNetwork(error);
  }
}

async function findStoredRun<Result>(transaction: Transaction, runs: StepOutcome<Result>[]) {
  const isStored = await Promise.all(
    runs.map(
      async ({ mark }) => mark !== REPEATABLE && mark.isIn((await transaction.get(mark.record)).data()),
    ),
  );
  return runs[isStored.indexOf(true)];
}

/** Paths of new records that were sent, and of which nobody has heard since whether they are stored. */
const inDoubt = new Set<string>();

/**
 * Stores a new record, unless one stands at that path: then it is left as it is. Answers true to one call only, the first
 * that knows it stored, so that what follows happens once. The writer must be allowed to get it, also while it is missing.
 */
export async function createRecord(
  path: string,
  fields: object,
  /** Stores what belongs to the new record, such as its copy. */
  alongside?: (transaction: Transaction) => void,
): Promise<boolean> {
  const record = recordAt(path);
  await changeRecords(async (transaction) => {
    if ((await transaction.get(record)).exists()) return { result: null, mark: REPEATABLE };
    transaction.set(record, fields);
    alongside?.(transaction);
    inDoubt.add(path);
    return { result: null, mark: newRecord(record) };
  });
  return inDoubt.delete(path);
}

const delivered = new Set<string>();

/**
 * Like `createRecord`, for what its writer may neither read nor replace, such as a notice. That a repeat is refused is the
 * only sign of the first one having arrived. Repeats are known as such for as long as the app runs.
 */
export async function deliverRecord(path: string, fields: object): Promise<boolean> {
  if (delivered.has(path)) return false;
  let isRepeat = false;
  try {
    await commitWrites((batch) => {
      batch.set(recordAt(path), fields);
      isRepeat = inDoubt.has(path);
      inDoubt.add(path);
    });
  } catch (error) {
    if (!isRefusal(error)) throw error;
    if (!isRepeat) {
      inDoubt.delete(path);
      throw error;
    }
  }
  delivered.add(path);
  return inDoubt.delete(path);
}

type Writes = (batch: Transaction) => void;

/**
 * Stores writes that don't depend on what is stored, together or not at all. A second time must change nothing. Where the
 * rules would refuse it, `isStored` is asked whether that is because the first time has arrived.
 */
export function commitWrites(write: Writes, isStored?: () => Promise<boolean>): Promise<void> {
  return commit(write, TRIES, isStored);
}

/**
 * For what runs behind an action and is better late than never, such as e-mails and audit events: it waits for a network.
 * Its writer may not read it, so a repeat that is refused counts as stored.
 */
export function deliverWhenOnline(write: Writes): Promise<void> {
  return commit(write, ENDLESS_TRIES, async () => true);
}

async function commit(write: Writes, options: TransactionOptions, isStored?: () => Promise<boolean>) {
  let tries = 0;
  async function run(batch: Transaction) {
    tries += 1;
    write(batch);
  }

  try {
    await runTransaction(db, run, options);
  } catch (error) {
    if (tries > 1 && isRefusal(error) && (await isStored?.())) return;
    explainNoNetwork(error);
  }
}

/** The database takes no more than 500 writes at once. */
export const BATCH_SIZE = 450;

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

function isRefusal(error: unknown): boolean {
  return codeOf(error) === 'permission-denied';
}
