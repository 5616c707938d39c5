import type { ViewStyle } from 'react-native';

/** For a tall card of a list: browsers lay it out and paint it only near the window. What overflows it is cut off. */
export const drawnInSight: ViewStyle = {};
