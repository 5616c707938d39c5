import { Alert } from 'react-native';

/** The platform's own alert dialog. */
export const showAlert: typeof Alert.alert = (...alert) => Alert.alert(...alert);
