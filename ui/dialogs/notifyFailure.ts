import { Refusal } from '@/records/refusals';
import { notifyAlert } from '@/ui/dialogs/dialogs';

/**
 * Logs an action's error after `context`, and shows the user `text`. For a refused file or step he reads the reason
 * instead, because "try again" can't help there. `onRead` is called when he closes the alert.
 */
export function notifyFailure(
  error: unknown,
  title: string,
  text: string,
  context = `${title}:`,
  onRead?: () => void,
) {
  console.warn(context, error);
  const saysWhy = error instanceof Refusal;
  const message = saysWhy ? error.message : text;
  if (onRead) notifyAlert(title, message, [{ text: 'OK', onPress: onRead }]);
  else notifyAlert(title, message);
}
