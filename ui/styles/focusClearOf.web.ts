import type { ViewStyle } from 'react-native';
import { space } from '@/ui/layout';

export function focusClearOf(bottom: number): ViewStyle {
  return { scrollPaddingTop: space.sm, scrollPaddingBottom: bottom + space.sm } as ViewStyle;
}
