import { useTouched } from '@/ui/forms/useTouched';
import { findChanged } from '@/values/isSame';

/** The fields of a record that can change underneath: touched ones keep their entries, the others follow `stored`. */
export function useFollowedEntries<Entries extends object>(stored: Entries) {
  const { touched, change, forget } = useTouched<Entries>();
  const entries: Entries = { ...stored, ...touched };
  const changed = findChanged(entries, stored);
  return {
    entries,
    change,
    forget,
    /** What was entered that the record doesn't say. Only this is written: a colleague may have changed the rest. */
    changed,
    isChanged: Object.keys(changed).length > 0,
  };
}
