import type { ScrollViewProps, ViewStyle } from 'react-native';

export interface Snapping {
  /** For the `ScrollView`. */
  strip: ScrollViewProps;
  /** For each of its children. */
  item: ViewStyle;
}

/** Lets a strip come to rest at the start of an item, one item on for each fling. `inset` is its padding before the first. */
export function snapping(step: number, _inset: number): Snapping {
  return {
    strip: {
      snapToInterval: step,
      snapToAlignment: 'start',
      decelerationRate: 'fast',
      disableIntervalMomentum: true,
    },
    item: {},
  };
}
