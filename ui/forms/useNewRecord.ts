import { useRef } from 'react';
import { learnFrom, type NewRecordEdit } from '@/records/edits';
import { drawId } from '@/records/writes';
import { isSame } from '@/values/isSame';

interface BegunRecord {
  id: string;
  known: object[];
  /** The entries of the last press. */
  pressed: object;
}

/**
 * For a form that makes a record which its user may go on changing. A press that failed may have stored it all the same, so
 * the next one corrects that record and makes no twin. Once the page lists the record beside the form, other entries are a new
 * one.
 */
export function useNewRecord(listed: readonly { id: string }[] = []) {
  const record = useRef<BegunRecord | null>(null);
  const isOwn = ({ id }: { id: string }) => id === record.current?.id;
  const isListed = () => listed.some(isOwn);

  return {
    /** `entries` are as the record has them. */
    create: <Entries extends object, Result>(
      entries: Entries,
      write: (edit: NewRecordEdit<Entries>) => Promise<Result>,
    ): Promise<Result> => {
      const hasOthers = !isSame(record.current?.pressed, entries);
      const begun = hasOthers && isListed() ? null : record.current;
      const { id, known } = (record.current = { id: drawId(), known: [], ...begun, pressed: entries });
      // Unless he has begun another record meanwhile.
      const end = (next: BegunRecord | null) => {
        if (isOwn({ id })) record.current = next;
      };
      return write({ id, entries, known }).then(
        (result) => {
          end(null);
          return result;
        },
        (error: unknown) => {
          end({ id, known: [...known, ...learnFrom(error, entries)], pressed: entries });
          throw error;
        },
      );
    },
    /** Whether this is what a press has stored although it seemed to fail. */
    isOwn,
    /** What is entered next is another record. */
    forget: () => void (record.current = null),
  };
}
