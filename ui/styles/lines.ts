import { StyleSheet } from 'react-native';
import { space } from '@/ui/layout';

/** The small layouts that cards are built from. */
export const lines = StyleSheet.create({
  /** Side by side. */
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  /** Side by side, wrapping when there is no room. */
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.sm },
  /** Text that fills the rest of a row. */
  rest: { flex: 1, minWidth: 0, gap: 2 },
  tight: { gap: space.sm },
  stack: { gap: space.lg },
  strong: { fontWeight: '600' },
});
