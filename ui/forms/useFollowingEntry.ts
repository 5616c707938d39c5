import { useState } from 'react';

/**
 * An entry that shows what is stored, and follows it until the user has made something else of it. Spaces around a text
 * are no change.
 */
export function useFollowingEntry(stored: string) {
  const [edit, setEdit] = useState<{ value: string; over: string } | null>(null);
  const hasMoved = edit !== null && edit.over !== stored;
  // It was never changed, or is what is stored by now.
  if (hasMoved && [edit.over, stored].includes(edit.value.trim())) setEdit(null);

  const value = edit?.value ?? stored;
  return {
    value,
    isChanged: value.trim() !== stored,
    set: (next: string) => setEdit({ value: next, over: stored }),
    /** Back to what is stored. */
    reset: () => setEdit(null),
  };
}
