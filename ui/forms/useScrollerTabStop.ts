import type { RefObject } from 'react';
import type { ScrollView, ScrollViewProps } from 'react-native';

/** Props that let the keyboard scroll a long text in which the Tab key would reach nothing else. */
export function useScrollerTabStop(_scroller: RefObject<ScrollView | null>): ScrollViewProps {
  return {};
}
