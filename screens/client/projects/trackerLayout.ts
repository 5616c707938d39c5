import { useWindowDimensions } from 'react-native';

/** A wide window has room for two columns. A desktop window also has room for figures beside the heading. */
export function useTrackerLayout() {
  const { width } = useWindowDimensions();
  return { isWide: width >= 900, isDesktop: width >= 1180 };
}
