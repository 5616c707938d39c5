import { FileRefusedError } from '@/session/files/uploadPolicy';
import { notifyAlert } from '@/shell/dialogs';

/**
 * Logs why an action failed, after `context`, and tells the user `text`. Of a refused file he reads which one it is and
 * why instead: "try again" can never work there.
 */
export function notifyFailure(error: unknown, title: string, text: string, context = `${title}:`) {
  console.warn(context, error);
  notifyAlert(title, error instanceof FileRefusedError ? error.message : text);
}
