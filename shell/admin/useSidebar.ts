import { useWindowDimensions } from 'react-native';

const WIDE_WINDOW = 1180;

/**
 * Whether the sections are shown beside the screen. Narrower windows have them behind the command bar at the bottom.
 */
export function useSidebar(): boolean {
  return useWindowDimensions().width >= WIDE_WINDOW;
}
