import { useRef, useState } from 'react';
import { type Edit, learnFrom } from '@/records/edits';
import { findChanged, pick } from '@/values/isSame';

/** What the user of a form has learnt of its record from presses that failed, for forms that change a record. */
export function useKnown<Entries extends object>() {
  const [known, setKnown] = useState<readonly Partial<Entries>[]>([]);
  // A dialog may press again as the page was when it asked, so the actions can't use state.
  const latest = useRef(known);

  function update(next: readonly Partial<Entries>[]) {
    latest.current = next;
    setKnown(next);
  }

  const last = known.reduce((all, entries) => ({ ...all, ...entries }), {});
  return {
    all: known,
    /**
     * The entries that differ from the record as the page has it. What a failed press may have stored counts as changed,
     * also when it returns to what it was.
     */
    findChanged: (entries: Entries, shown: Entries): Partial<Entries> => ({
      ...findChanged(entries, shown),
      ...findChanged(entries, { ...entries, ...last }),
    }),
    /**
     * Runs a write with all that he knows of the record, `shown` first: what the page had when he began. `sent` is what he has
     * touched of it: a colleague's later change of the rest isn't his own.
     */
    store: <Result>(
      shown: Partial<Entries>,
      sent: Partial<Entries>,
      write: (known: Edit<Entries>['known']) => Promise<Result>,
    ): Promise<Result> =>
      write([shown, ...latest.current]).catch((error: unknown) => {
        update([...latest.current, ...learnFrom(error, sent)]);
        throw error;
      }),
    /** These entries, or all of them, follow the record again. */
    forget: (names?: readonly (keyof Entries)[]) =>
      update(names ? latest.current.map((entries) => omit(entries, names)) : []),
  };
}

function omit<Entries extends object>(entries: Partial<Entries>, names: readonly (keyof Entries)[]) {
  const others = (Object.keys(entries) as (keyof Entries)[]).filter((name) => !names.includes(name));
  return pick<Entries>(entries, others);
}
