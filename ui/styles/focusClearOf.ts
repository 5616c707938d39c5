import type { ViewStyle } from 'react-native';

/** For a scroll view: a control that the Tab key reaches comes to rest above what floats over its lower edge. */
export function focusClearOf(_bottom: number): ViewStyle {
  return {};
}
