import type { DocumentReference } from 'firebase/firestore';
import { readStoredEntries } from '@/values/recordShape';

// A write can be stored although its answer is lost, and then its step runs again. The mark tells the step whether the
// stored change is its own. The writer must be allowed to read the record that has the mark.

export interface Mark<Stored extends object = object> {
  record: DocumentReference<Stored>;
  /** Gets nothing when there is no such record. */
  isIn(stored: Stored | undefined): boolean;
}

/** Instead of a mark: the step has written nothing, or a second run would write and return the same. */
export const REPEATABLE = 'repeatable';

/** Instead of a mark: an earlier press has stored the same. So nothing is, whatever the step has written. */
export const STORED_ALREADY = 'stored already';

/** The step creates this record, under an id that nobody else has. */
export function newRecord(record: DocumentReference): Mark {
  return { record, isIn: (stored) => stored !== undefined };
}

export function deletedRecord(record: DocumentReference): Mark {
  return { record, isIn: (stored) => stored === undefined };
}

/** The step adds the entry with this id to a list of the record. */
export function newEntry<Stored extends object>(
  record: DocumentReference<Stored>,
  list: keyof Stored,
  entryId: string,
): Mark {
  return markIn(record, (stored) => hasEntry(stored[list], entryId));
}

/** The step leaves something else in the record that only it can have written and that later steps keep. */
export function markIn<Stored extends object>(
  record: DocumentReference<Stored>,
  isIn: (stored: Stored) => boolean,
): Mark<Stored> {
  return { record, isIn: (stored) => stored !== undefined && isIn(stored) };
}

export function hasEntry(list: unknown, entryId: string): boolean {
  return readStoredEntries(list).some((entry: { id?: unknown }) => entry.id === entryId);
}
