import type { ViewStyle } from 'react-native';

/**
 * For tall cards of a list: browsers lay out and paint them only near the window. Content that overflows them is cut
 * off.
 */
export const drawnInSight: ViewStyle = {};
