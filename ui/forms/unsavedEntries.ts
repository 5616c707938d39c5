import { useEffect } from 'react';
import { confirmAction, notifyAlert } from '@/ui/dialogs/dialogs';
import { useUnloadWarning } from '@/ui/forms/useUnloadWarning';
import { useSwipeLock } from '@/ui/navigation/swipeBack';
import { useIsAboveTabs } from '@/ui/navigation/useIsAboveTabs';
import { useIsInFront } from '@/ui/navigation/useIsInFront';
import { usePageBack } from '@/ui/navigation/usePageBack';
import { useStaysOnBack } from '@/ui/navigation/useStaysOnBack';

/** A form whose entries would be lost. */
interface OpenForm {
  /** No other page covers its own. */
  isInFront: boolean;
  /** They are on their way: too late to discard them, and too early to know that they have arrived. */
  isSending: boolean;
  /** Whether opening a tab closes its page, with so many others. */
  isAboveTabs: (count?: number) => boolean;
}

/** Those of all pages and sheets. */
const openForms = new Set<OpenForm>();

/**
 * For whatever holds entries, a sheet or a part of a page: each way out asks first while `unsaved` is true, and waits while
 * they are being sent. The router is never blocked, so a page may navigate right after it has saved.
 */
export function useUnsavedEntries(unsaved: boolean, isSending = false) {
  const isInFront = useIsInFront();
  const isAboveTabs = useIsAboveTabs();
  const staysOnBack = useStaysOnBack();
  useUnloadWarning(unsaved);
  useSwipeLock(unsaved && isInFront);
  usePageBack(unsaved && isInFront, (goOn) => (staysOnBack() ? goOn() : leavePage(goOn)));
  useEffect(() => {
    if (!unsaved) return undefined;
    const form = { isInFront, isSending, isAboveTabs };
    openForms.add(form);
    return () => void openForms.delete(form);
  }, [unsaved, isInFront, isSending, isAboveTabs]);
}

const getFormsInFront = () => [...openForms].filter(({ isInFront }) => isInFront);

/** Whether the page in front has unsaved entries. */
export function hasUnsavedEntries(): boolean {
  return getFormsInFront().length > 0;
}

/** For each way out of a page: its own buttons, Back and the menus. */
export function leavePage(go: () => void) {
  leaveForms(getFormsInFront(), go);
}

const getFormsAboveTabs = (count?: number) =>
  [...openForms].filter((form) => form.isInFront || form.isAboveTabs(count));

/** Whether opening a tab would discard entries, when it closes so many pages. */
export function hasEntriesAboveTabs(count: number): boolean {
  return getFormsAboveTabs(count).length > 0;
}

/** For opening a tab, which closes so many pages, or all but the lowest. */
export function leaveForTab(go: () => void, count?: number) {
  leaveForms(getFormsAboveTabs(count), go);
}

/** For signing out, which closes all pages. */
export function leaveAllPages(go: () => void) {
  leaveForms([...openForms], go);
}

function leaveForms(forms: readonly OpenForm[], go: () => void) {
  const isSending = forms.some((form) => form.isSending);
  const isHere = forms.some((form) => form.isInFront);
  leaveEntries({ unsaved: forms.length > 0, isSending, isHere }, () => {
    // What he has given up isn't asked about again on the same way out.
    forms.forEach((form) => openForms.delete(form));
    go();
  });
}

/** The same for a single form whose place something else takes. */
export function leaveEntries(
  { unsaved, isSending, isHere }: { unsaved: boolean; isSending: boolean; isHere?: boolean },
  go: () => void,
) {
  if (unsaved && isSending)
    notifyAlert('One moment', 'You can leave this as soon as what you have sent has arrived.');
  else if (unsaved) askToDiscard(go, isHere);
  else go();
}

export function askToDiscard(discard: () => void, isHere = true) {
  void confirmAction({
    title: 'Discard your entries?',
    message: `What you have entered ${isHere ? 'here' : 'on an earlier page'} is not saved yet.`,
    confirmText: 'Discard',
    destructive: true,
  }).then((isSure) => isSure && discard());
}
