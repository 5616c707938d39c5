import type { ViewStyle } from 'react-native';

export function focusClearOf(bottom: number): ViewStyle {
  return { scrollPaddingBottom: bottom } as ViewStyle;
}
