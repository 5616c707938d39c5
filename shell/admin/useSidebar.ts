import { useWindowDimensions } from 'react-native';

const WIDE_WINDOW = 1180;

/** Wide windows show the sections beside the screen; all others behind the command bar at the bottom. */
export function useSidebar(): boolean {
  return useWindowDimensions().width >= WIDE_WINDOW;
}
