import { Linking } from 'react-native';

/** Opens the app's page in the device's settings. Null where there is no such page. */
export const openAppSettings: (() => void) | null = () => {
  Linking.openSettings().catch((error: unknown) => console.warn('Open settings error:', error));
};
