import { StyleSheet } from 'react-native';
import { radius, space } from '@/ui/layout';

/** The small layouts that cards are built from. */
export const lines = StyleSheet.create({
  /** Side by side. */
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  /** Side by side, wrapping when there is no room. */
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.sm },
  /** Text that fills the rest of a row. */
  rest: { flex: 1, minWidth: 0, gap: 2 },
  /** Text beside a badge in a `wrap`. The badge moves below the text if the words wouldn't fit beside it. */
  besideBadge: { flexGrow: 1, flexBasis: 120, maxWidth: '100%' },
  /**
   * Texts (`splitTexts`) with badges, a date or buttons (`splitEnd`) on their right, at the height of the last line. If there is no
   * room, the latter fill the line below.
   */
  split: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'flex-end',
    // Keeps `splitEnd` at the bottom of a card that is stretched to the height of the card beside it.
    alignContent: 'space-between',
    columnGap: space.xl,
  },
  // Grows much more than `splitEnd`, which therefore stays at the end of the line.
  splitTexts: { alignSelf: 'flex-start', flexGrow: 1000, flexBasis: 300, maxWidth: '100%' },
  splitEnd: { flexGrow: 1, maxWidth: '100%' },
  /** A small frame around the icon of a card. */
  iconFrame: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: radius.sm,
  },
  tight: { gap: space.sm },
  stack: { gap: space.lg },
  /** A status in plain text, with capitals as in an `AdminStatusBadge`. */
  status: { textTransform: 'capitalize' },
  /** For the text of an `AdminStatusBadge` that keeps the capitals of its label, or consists of capitals. */
  asWritten: { textTransform: 'none' },
  capitals: { textTransform: 'uppercase' },
});
