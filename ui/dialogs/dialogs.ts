import type { AlertButton, AlertOptions } from 'react-native';
import { showAlert } from '@/ui/dialogs/showAlert';

export interface Confirmation {
  title: string;
  message: string;
  confirmText?: string;
  cancelText?: string;
  destructive?: boolean;
}

/** The title and message of an alert, for `notifyAlert(...alertText)`. */
export type AlertText = readonly [title: string, message: string];

/** Shows a message without waiting for the user. Code that must run after the message is closed belongs in a button's `onPress`. */
export function notifyAlert(
  title: string,
  message?: string,
  buttons?: AlertButton[],
  options?: AlertOptions,
) {
  showAlert(title, message, buttons, options);
}

/** Asks a yes-or-no question. Dismissing it means no. */
export function confirmAction({
  title,
  message,
  confirmText = 'Continue',
  cancelText = 'Cancel',
  destructive = false,
}: Confirmation): Promise<boolean> {
  return new Promise((resolve) => {
    showAlert(
      title,
      message,
      [
        { text: cancelText, style: 'cancel', onPress: () => resolve(false) },
        { text: confirmText, style: destructive ? 'destructive' : 'default', onPress: () => resolve(true) },
      ],
      { cancelable: true, onDismiss: () => resolve(false) },
    );
  });
}
