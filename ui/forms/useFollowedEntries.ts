import { useTouched } from '@/ui/forms/useTouched';
import { findChanged } from '@/values/isSame';

/** A form for a record that may change meanwhile: changed fields keep their entries, the others follow `stored`. */
export function useFollowedEntries<Entries extends object>(stored: Entries) {
  const { touched, change, settle, forget } = useTouched<Entries>();
  /** What stood in the changed fields before. */
  const replaced = useTouched<Entries>();
  const entries: Entries = { ...stored, ...touched };
  const changed = findChanged(entries, stored);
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
      replaced.forget(names);
    },
    /** These entries have been stored and follow the record again. What was typed meanwhile stays. */
    settle: (saved: Partial<Entries>) => {
      settle(saved);
      replaced.forget(Object.keys(saved) as (keyof Entries)[]);
    },
    /**
     * The record as it was when its changed fields were changed: a colleague's entry that arrived since then may stand
     * nowhere on the page.
     */
    shown: { ...stored, ...replaced.touched },
    /**
     * The entries that differ from the record. Only these are written, because a colleague may have changed the rest.
     */
    changed,
    isChanged: Object.keys(changed).length > 0,
  };
}
