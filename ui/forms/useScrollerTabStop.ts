import type { RefObject } from 'react';
import type { ScrollView, ScrollViewProps } from 'react-native';

/** In browsers, returns props that let the Tab key reach a scroll view without controls, so that keyboard users can scroll it. */
export function useScrollerTabStop(_scroller: RefObject<ScrollView | null>): ScrollViewProps {
  return {};
}
