import { Alert } from 'react-native';

export interface AlertButton {
  text: string;
  style?: 'cancel' | 'destructive';
  onPress?: () => void;
}

export interface Confirmation {
  title: string;
  message: string;
  /** "Continue" when absent. */
  confirmText?: string;
  /** "Cancel" when absent. */
  cancelText?: string;
  destructive?: boolean;
}

/** Tells the user something. Returns at once: what follows belongs in a button's `onPress`. */
export function notifyAlert(title: string, message?: string, buttons?: AlertButton[]) {
  Alert.alert(title, message, buttons);
}

/** Asks for a yes or no. Dismissing the question means no. */
export function confirmAction({
  title,
  message,
  confirmText = 'Continue',
  cancelText = 'Cancel',
  destructive = false,
}: Confirmation): Promise<boolean> {
  return new Promise((resolve) => {
    Alert.alert(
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
