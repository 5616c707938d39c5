import { useEffect } from 'react';
import { confirmAction } from '@/ui/dialogs/dialogs';
import { useUnloadWarning } from '@/ui/forms/useUnloadWarning';
import { useIsInFront } from '@/ui/navigation/useIsInFront';
import { usePageBack } from '@/ui/navigation/usePageBack';

/** Counts the pages in front that have unsaved entries. Two can overlap for a moment. */
let unsavedPages = 0;

/**
 * For a form that is a whole page: Back, a reload and closing the tab ask first while `unsaved` is true. `Screen` does
 * this for its own `unsaved`. The router is never blocked, so a page may navigate right after it has saved. Returns a
 * function for the page's own ways out: `leave(goBack)`.
 */
export function useUnsavedEntries(unsaved: boolean) {
  const isInFront = useIsInFront();
  const leave = (go: () => void) => (unsaved ? askToDiscard(go) : go());
  useUnloadWarning(unsaved);
  usePageBack(unsaved && isInFront, leave);
  useEffect(() => (unsaved && isInFront ? countUnsavedPage() : undefined), [unsaved, isInFront]);
  return leave;
}

function countUnsavedPage() {
  unsavedPages += 1;
  return () => {
    unsavedPages -= 1;
  };
}

export function hasUnsavedEntries(): boolean {
  return unsavedPages > 0;
}

/** For ways out that aren't the page's own, like a menu: asks first when the page in front has unsaved entries. */
export function leavePage(go: () => void) {
  if (hasUnsavedEntries()) askToDiscard(go);
  else go();
}

export function askToDiscard(discard: () => void) {
  void confirmAction({
    title: 'Discard your entries?',
    message: 'What you have entered here is not saved yet.',
    confirmText: 'Discard',
    destructive: true,
  }).then((isSure) => isSure && discard());
}
