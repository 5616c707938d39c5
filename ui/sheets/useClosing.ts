import { askToDiscard } from '@/ui/forms/unsavedEntries';
import { useUnloadWarning } from '@/ui/forms/useUnloadWarning';
import { useIsInFront } from '@/ui/navigation/useIsInFront';

/** What `Sheet` and `FormPage` have in common. */
export interface ClosingProps {
  visible: boolean;
  /** Every way out that the frame offers, the back key and the browser's Back too. It stays until `visible` is false. */
  onClose: () => void;
  /** Something typed would be lost: those ways ask first, and so do a reload and closing the tab. */
  unsaved?: boolean;
  /** Its action runs: until that ends it can't be closed. */
  running?: boolean;
  /** For an action that may run on behind the closed form. */
  closableWhileRunning?: boolean;
}

export function useClosing({
  visible,
  onClose,
  unsaved = false,
  running = false,
  closableWhileRunning = false,
}: ClosingProps) {
  const isInFront = useIsInFront();
  const isLocked = running && !closableWhileRunning;
  useUnloadWarning(visible && unsaved);

  function close() {
    if (isLocked) return;
    // What is being sent isn't lost.
    if (unsaved && !running) askToDiscard(onClose);
    else onClose();
  }

  return { isShown: visible && isInFront, isLocked, close };
}
