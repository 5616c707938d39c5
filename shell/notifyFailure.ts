import { FileRefusedError } from '@/session/files/uploadPolicy';
import { notifyAlert } from '@/shell/dialogs';

/**
 * Logs why an action failed, after `context`, and tells the user `text`. Of a refused file he reads which one it is and
 * why instead: "try again" can never work there. `onRead` follows when he has put the alert away.
 */
export function notifyFailure(
  error: unknown,
  title: string,
  text: string,
  context = `${title}:`,
  onRead?: () => void,
) {
  console.warn(context, error);
  const message = error instanceof FileRefusedError ? error.message : text;
  if (onRead) notifyAlert(title, message, [{ text: 'OK', onPress: onRead }]);
  else notifyAlert(title, message);
}
