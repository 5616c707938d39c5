import type { ViewStyle } from 'react-native';

export function staysInSight(top: number): ViewStyle {
  return { position: 'sticky', top } as unknown as ViewStyle;
}
