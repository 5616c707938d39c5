import { useRef, useState } from 'react';
import { type Edit, learnFrom, trimText } from '@/records/edits';
import { isSame, pick } from '@/values/isSame';

/**
 * Sends what a form changes of a record, with all that its user knows of it. What he has learnt from presses that failed is
 * kept here, until a press succeeds.
 */
export function useEdits<Entries extends object>() {
  const [learnt, setLearnt] = useState<readonly Partial<Entries>[]>([]);
  // A dialog may press again as the page was when it asked, so the actions can't use state.
  const latest = useRef(learnt);

  function update(next: readonly Partial<Entries>[]) {
    latest.current = next;
    setLearnt(next);
  }

  const last = learnt.reduce((all, entries) => ({ ...all, ...entries }), {});
  return {
    learnt,
    /**
     * The entries that differ from the record as the page has it. What a failed press may have stored counts as changed,
     * also when it returns to what it was. Spaces around texts don't.
     */
    findChanged: (entries: Entries, shown: Entries): Partial<Entries> => ({
      ...findChanged(entries, shown),
      ...findChanged(entries, { ...entries, ...last }),
    }),
    /**
     * `shown` is what the page had when he began, the first that he knows. `sent` is what he has touched of it: a colleague's
     * later change of the rest isn't his own. Afterwards `forget`.
     */
    send: <Result>(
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

function findChanged<Entries extends object>(entries: Entries, before: Entries): Partial<Entries> {
  const isOther = (name: keyof Entries) => !isSame(trimText(entries[name]), trimText(before[name]));
  return pick<Entries>(entries, (Object.keys(entries) as (keyof Entries)[]).filter(isOther));
}

function omit<Entries extends object>(entries: Partial<Entries>, names: readonly (keyof Entries)[]) {
  const others = (Object.keys(entries) as (keyof Entries)[]).filter((name) => !names.includes(name));
  return pick<Entries>(entries, others);
}
