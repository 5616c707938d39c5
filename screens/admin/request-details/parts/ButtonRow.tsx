import { Children, type ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { space } from '@/ui/layout';

const NARROW_WINDOW = 600;

/** A card's buttons: side by side and as wide as their words, on phones one below the other and as wide as the card. */
export function ButtonRow({ children }: { children: ReactNode }) {
  const isNarrow = useWindowDimensions().width < NARROW_WINDOW;
  if (Children.toArray(children).length === 0) return null;
  return <View style={[styles.buttons, !isNarrow && styles.row]}>{children}</View>;
}

const styles = StyleSheet.create({
  buttons: { gap: space.sm },
  row: { flexDirection: 'row', flexWrap: 'wrap' },
});
