import { useTouched } from '@/ui/forms/useTouched';

/** The fields of a record that can change underneath: touched ones keep their entries, the others follow `stored`. */
export function useFollowedEntries<Entries extends object>(stored: Entries) {
  const { touched, change, forget } = useTouched<Entries>();
  const entries: Entries = { ...stored, ...touched };
  return {
    entries,
    change,
    forget,
    /** Something was entered that the record doesn't say. */
    isChanged: JSON.stringify(entries) !== JSON.stringify(stored),
  };
}
