import { UnheardError } from '@/records/errors';
import { Refusal } from '@/records/refusals';
import { type AlertText, notifyAlert } from '@/ui/dialogs/dialogs';

/**
 * What the user reads of an action's error: `failed`, unless the error itself says more. For a refused file or step that is the
 * reason, because "try again" can't help there. Where no answer has come, nobody knows whether it has failed.
 */
export function explainFailure(error: unknown, failed: AlertText): AlertText {
  if (error instanceof UnheardError) return ['No answer yet', error.message];
  return error instanceof Refusal ? [failed[0], error.message] : failed;
}

/** Logs an action's error after `context`, and shows the user what it means. `onRead` is called when he closes the alert. */
export function notifyFailure(
  error: unknown,
  title: string,
  text: string,
  context = `${title}:`,
  onRead?: () => void,
) {
  console.warn(context, error);
  const words = explainFailure(error, [title, text]);
  if (onRead) notifyAlert(...words, [{ text: 'OK', onPress: onRead }]);
  else notifyAlert(...words);
}
