import type { ViewStyle } from 'react-native';

/** Holds something in place, that far below the upper edge, while the page scrolls past it. Only browsers can. */
export function staysInSight(_top: number): ViewStyle {
  return {};
}
