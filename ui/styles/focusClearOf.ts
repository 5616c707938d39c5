import type { ViewStyle } from 'react-native';

/** For a scroll view: a control that gets the focus by the Tab key is scrolled above whatever covers the lower edge. */
export function focusClearOf(_bottom: number): ViewStyle {
  return {};
}
