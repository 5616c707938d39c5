import { Alert, type AlertButton, AppState } from 'react-native';
import { openDialog } from '@/ui/dialogs/openDialogs';

const SYSTEM_BUTTON_LIMIT = 3;

let isSystemAlertOpen = false;

/**
 * The system's alert drops every button after the third, closes unanswered when another one is raised, and is never seen when
 * it is raised while another app or one of the system's pickers is in front. The app draws what would be lost so.
 */
export const showAlert: typeof Alert.alert = (title, message, buttons = [{ text: 'OK' }], options = {}) => {
  const isInBackground = AppState.currentState === 'background';
  if (isSystemAlertOpen || isInBackground || buttons.length > SYSTEM_BUTTON_LIMIT) {
    openDialog(title, message, buttons, options);
    return;
  }
  isSystemAlertOpen = true;
  const thatCloses = (then?: AlertButton['onPress']) => () => {
    isSystemAlertOpen = false;
    then?.();
  };
  Alert.alert(
    title,
    message,
    buttons.map((button) => ({ ...button, onPress: thatCloses(button.onPress) })),
    { ...options, onDismiss: thatCloses(options.onDismiss) },
  );
};
