import { Alert } from 'react-native';
import { openDialog } from '@/ui/dialogs/openDialogs';

const SYSTEM_BUTTON_LIMIT = 3;

/** The system's alert silently drops every button after the third, so a longer choice is drawn by the app. */
export const showAlert: typeof Alert.alert = (title, message, buttons, options) => {
  const show = buttons && buttons.length > SYSTEM_BUTTON_LIMIT ? openDialog : Alert.alert;
  show(title, message, buttons, options);
};
