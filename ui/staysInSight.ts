import type { ViewStyle } from 'react-native';

/** Only browsers can hold something in place while the page scrolls past it. */
export const staysInSight: ViewStyle = {};
