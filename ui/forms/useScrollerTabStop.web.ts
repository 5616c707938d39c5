import { useState, type RefObject } from 'react';
import type { ScrollView, ScrollViewProps } from 'react-native';

const TAB_STOPS = ':is(a[href], button, input, textarea, [tabindex]):not([tabindex="-1"], :disabled)';

export function useScrollerTabStop(scroller: RefObject<ScrollView | null>): ScrollViewProps {
  const [isTabStop, setTabStop] = useState(false);
  function measure() {
    const element = scroller.current?.getScrollableNode() as HTMLElement | undefined;
    if (element) setTabStop(element.scrollHeight > element.clientHeight && !element.querySelector(TAB_STOPS));
  }
  return { tabIndex: isTabStop ? 0 : undefined, onLayout: measure, onContentSizeChange: measure };
}
