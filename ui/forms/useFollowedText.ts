import { useState } from 'react';

/**
 * A text field that follows the stored text until the user changes it. Spaces around the text don't count as a change.
 * Unlike `useFollowedEntries` it follows again once the record has the same text.
 */
export function useFollowedText(stored: string) {
  const [edit, setEdit] = useState<{ value: string; over: string } | null>(null);
  const hasMoved = edit !== null && edit.over !== stored;
  // The entry was never changed, or has been stored by now.
  if (hasMoved && [edit.over, stored].includes(edit.value.trim())) setEdit(null);

  const value = edit?.value ?? stored;
  return {
    value,
    isChanged: value.trim() !== stored,
    set: (next: string) => setEdit({ value: next, over: stored }),
    /** Returns to the stored text. */
    reset: () => setEdit(null),
  };
}
