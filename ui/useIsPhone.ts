import { useWindowDimensions } from 'react-native';

const PHONE_BELOW = 480;

/** Whether the window is as narrow as a phone that is held upright. */
export function useIsPhone(): boolean {
  return useWindowDimensions().width < PHONE_BELOW;
}
