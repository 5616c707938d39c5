import { createContext, useRef } from 'react';
import { ScrollView, type ScrollViewProps, type View } from 'react-native';
import { space } from '@/ui/layout';

/** Takes a field whose entry has just been found wrong. */
export const RevealField = createContext<(field: View) => void>(() => {});

/** Scrolls to the first of the fields that are found wrong together, unless it is in sight. */
export function FormScrollView({ onScroll, children, ...props }: ScrollViewProps) {
  const scroller = useRef<ScrollView>(null);
  const offset = useRef(0);
  const firstField = useRef<View>(null);

  function reveal(field: View) {
    if (firstField.current) return;
    firstField.current = field;
    requestAnimationFrame(() => {
      firstField.current = null;
      scroller.current?.getNativeScrollRef()?.measureInWindow((_left, top, _width, height) => {
        field.measureInWindow((_fieldLeft, fieldTop, _fieldWidth, fieldHeight) => {
          const isInSight = fieldTop >= top && fieldTop + fieldHeight <= top + height;
          if (!isInSight) scroller.current?.scrollTo({ y: offset.current + fieldTop - top - space.lg });
        });
      });
    });
  }

  return (
    <ScrollView
      {...props}
      ref={scroller}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={32}
      onScroll={(event) => {
        offset.current = event.nativeEvent.contentOffset.y;
        onScroll?.(event);
      }}
    >
      <RevealField value={reveal}>{children}</RevealField>
    </ScrollView>
  );
}
