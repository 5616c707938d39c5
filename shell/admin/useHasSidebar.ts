import { useWindowDimensions } from 'react-native';

const WIDE_WINDOW = 1180;

/** Whether the menu is shown in a sidebar. In narrower windows, the command bar at the bottom opens the menu. */
export function useHasSidebar(): boolean {
  return useWindowDimensions().width >= WIDE_WINDOW;
}
