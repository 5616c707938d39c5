import { useTouched } from '@/ui/forms/useTouched';
import { findChanged } from '@/values/isSame';

/** A form for a record that may change meanwhile: changed fields keep their entries, the others follow `stored`. */
export function useFollowedEntries<Entries extends object>(stored: Entries) {
  const { touched, change, forget } = useTouched<Entries>();
  const entries: Entries = { ...stored, ...touched };
  const changed = findChanged(entries, stored);
  return {
    entries,
    change,
    forget,
    /**
     * The entries that differ from the record. Only these are written, because a colleague may have changed the rest.
     */
    changed,
    isChanged: Object.keys(changed).length > 0,
  };
}
