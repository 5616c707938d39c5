import { type AlertText, confirmAction, type Confirmation } from '@/ui/dialogs/dialogs';
import { notifyFailure } from '@/ui/dialogs/notifyFailure';

interface Deletion extends Pick<Confirmation, 'title' | 'message' | 'confirmText'> {
  run: () => Promise<unknown>;
  failed: AlertText;
  logAs: string;
}

/** Asks, deletes, and returns whether it did: then the page has to leave out what is gone. */
export async function askAndDelete({
  run,
  failed,
  logAs,
  confirmText = 'Delete',
  ...question
}: Deletion): Promise<boolean> {
  if (!(await confirmAction({ ...question, confirmText, destructive: true }))) return false;
  try {
    await run();
    return true;
  } catch (error) {
    notifyFailure(error, ...failed, logAs);
    return false;
  }
}
