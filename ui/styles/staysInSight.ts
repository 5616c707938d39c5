import type { ViewStyle } from 'react-native';

/** Keeps something at this distance from the upper edge while the page scrolls. Only browsers can. */
export function staysInSight(_top: number): ViewStyle {
  return {};
}
