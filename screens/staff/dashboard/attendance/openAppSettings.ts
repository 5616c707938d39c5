import { Linking } from 'react-native';

/** Opens the app's page in the device's settings. In browsers, `openAppSettings.web.ts` replaces this function with null. */
export const openAppSettings: (() => void) | null = () => {
  Linking.openSettings().catch((error: unknown) => console.warn('Open settings error:', error));
};
