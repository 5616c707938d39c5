import { useWindowDimensions } from 'react-native';

const PHONE_BELOW = 480;

/** Whether the window is as narrow as a phone in portrait mode. */
export function useIsPhone(): boolean {
  return useWindowDimensions().width < PHONE_BELOW;
}
