import { useWindowDimensions } from 'react-native';

/** From "wide" on things stand side by side; "desktop" has room for the figures too. */
export function useTrackerLayout() {
  const { width } = useWindowDimensions();
  return { isWide: width >= 900, isDesktop: width >= 1180 };
}
