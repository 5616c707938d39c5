import { createContext } from 'react';
import { askToDiscard } from '@/ui/forms/unsavedEntries';
import { useUnloadWarning } from '@/ui/forms/useUnloadWarning';
import { useIsInFront } from '@/ui/navigation/useIsInFront';

/** What `Sheet` and `FormPage` have in common. */
export interface ClosingProps {
  visible: boolean;
  /**
   * Called for every way out of the frame, including the back key and the browser's Back. The frame stays until
   * `visible` is false.
   */
  onClose: () => void;
  /** Something typed would be lost: those ways out ask first, and so do a reload and closing the tab. */
  unsaved?: boolean;
  /** Its action is running: until that ends it can't be closed. */
  running?: boolean;
  /** For an action that may continue after the form is closed. */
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

  function leave(go = onClose) {
    if (isLocked) return;
    // Entries that are being sent aren't lost.
    if (unsaved && !running) askToDiscard(go);
    else go();
  }

  return { isShown: visible && isInFront, isLocked, close: () => leave(), leave };
}

/** The one way out of a sheet, for the buttons inside it. */
export const SheetExit = createContext<Pick<ReturnType<typeof useClosing>, 'isLocked' | 'leave'>>({
  isLocked: false,
  leave: (go) => go?.(),
});
