import { createContext, use } from 'react';
import { leaveEntries, leavePage, useUnsavedEntries } from '@/ui/forms/unsavedEntries';
import { useIsInFront } from '@/ui/navigation/useIsInFront';

/** What `Sheet` and `FormPage` have in common. */
export interface ClosingProps {
  visible: boolean;
  /**
   * Called for every way out of the frame, including the back key and the browser's Back. The frame stays until
   * `visible` is false.
   */
  onClose: () => void;
  /** Something typed would be lost: those ways out ask first, and so do a reload, closing the tab and signing out. */
  unsaved?: boolean;
  /** Its action is running: until that ends it can't be closed. */
  running?: boolean;
  /** For an action that may continue after the form is closed. */
  closableWhileRunning?: boolean;
}

/** False inside a sheet or layer that is to close, and waits for what is open in it. */
export const MayStay = createContext(true);

export function useClosing({
  visible,
  onClose,
  unsaved = false,
  running = false,
  closableWhileRunning = false,
}: ClosingProps) {
  const isInFront = useIsInFront();
  const mayStay = use(MayStay);
  const isLocked = running && !closableWhileRunning;
  // Closed while it is being sent, it may have to come back with its entries.
  useUnsavedEntries(unsaved && ((visible && mayStay) || running), running);

  function leave(go = onClose) {
    // Closing a form that is being sent loses nothing.
    if (!isLocked) leaveEntries({ unsaved: unsaved && !running, isSending: running }, go);
  }

  return { isShown: visible && isInFront, isLocked, close: () => leave(), leave };
}

/** The one way out for the buttons inside: of the sheet or `FormPage` around them, else of the page. */
export const SheetExit = createContext<Pick<ReturnType<typeof useClosing>, 'isLocked' | 'leave'>>({
  isLocked: false,
  leave: (go) => go && leavePage(go),
});
