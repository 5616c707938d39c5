import { useState } from 'react';

/**
 * A text that shows what is stored, and follows it until the user has made something else of it. Spaces around it are
 * no change. Unlike `useFollowedEntries` it follows again by itself once the record says the same.
 */
export function useFollowedText(stored: string) {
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
