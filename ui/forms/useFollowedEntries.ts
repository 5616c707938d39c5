import { useEffect, useEffectEvent } from 'react';
import { type Edit, trimText } from '@/records/edits';
import { useEdits } from '@/ui/forms/useEdits';
import { useTouched } from '@/ui/forms/useTouched';
import { isSame, pick } from '@/values/isSame';

export type FollowedForm<Entries extends object> = ReturnType<typeof useFollowedEntries<Entries>>;

/** A form for a record that may change meanwhile: changed fields keep their entries, the others follow `stored`. */
export function useFollowedEntries<Entries extends object>(stored: Entries) {
  const { touched, change, settle, forget } = useTouched<Entries>();
  /**
   * What stood in the changed fields before: a colleague's entry that arrived since then may stand nowhere on the page.
   */
  const replaced = useTouched<Entries>();
  const edits = useEdits<Entries>();
  const entries: Entries = { ...stored, ...touched };
  const shown: Entries = { ...stored, ...replaced.touched };
  // What he hasn't touched follows the record, whatever a press that failed has taught him of it.
  const changed = pick<Entries>(
    edits.findChanged(entries, stored),
    Object.keys(touched) as (keyof Entries)[],
  );

  function forgetEdits(names?: readonly (keyof Entries)[]) {
    replaced.forget(names);
    edits.forget(names);
  }

  // The record says by now what he has entered: a press has stored it, although it seemed to fail. Or it has changed under
  // an entry that he has left as it was.
  const isHeard = (name: keyof Entries) => {
    const entry = trimText(touched[name]);
    const isKept = isSame(entry, replaced.touched[name]) && !edits.learnt.some((before) => name in before);
    return !isSame(stored[name], replaced.touched[name]) && (isKept || isSame(entry, stored[name]));
  };
  const heard = (Object.keys(touched) as (keyof Entries)[]).filter(isHeard);
  const followAgain = useEffectEvent(() => {
    forget(heard);
    forgetEdits(heard);
  });
  useEffect(() => {
    if (heard.length > 0) followAgain();
  }, [heard.length]);

  return {
    entries,
    touched,
    change: (next: Partial<Entries>) => {
      const before: Partial<Entries> = {};
      for (const name in next) before[name] = stored[name];
      replaced.change({ ...before, ...replaced.touched });
      change(next);
    },
    forget: (names?: readonly (keyof Entries)[]) => {
      forget(names);
      forgetEdits(names);
    },
    /** These entries have been stored and follow the record again. What was typed meanwhile stays. */
    settle: (saved: Partial<Entries>) => {
      settle(saved);
      forgetEdits(Object.keys(saved) as (keyof Entries)[]);
    },
    /** The entries that differ from the record, or from what a failed press may have stored in it. */
    changed,
    isChanged: Object.keys(changed).length > 0,
    /** The record as it was when its changed fields were changed. */
    shown,
    /**
     * Hands the entries to the service that writes them to their record, with what the form's user knows of it. `sent` are
     * those that it writes, unless it writes all that are changed. Afterwards `settle` or `forget` them.
     */
    send: <Result>(write: (edit: Edit<Entries>) => Promise<Result>, sent: Partial<Entries> = changed) =>
      edits.send(shown, sent, (known) => write({ entries, known })),
    /** What he has learnt of the record from presses that failed. */
    learnt: edits.learnt,
  };
}
