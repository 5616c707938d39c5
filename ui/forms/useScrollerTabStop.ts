import type { RefObject } from 'react';
import type { ScrollView, ScrollViewProps } from 'react-native';

/** Props that let the keyboard scroll a long text which holds nothing else that the Tab key would reach. */
export function useScrollerTabStop(_scroller: RefObject<ScrollView | null>): ScrollViewProps {
  return {};
}
