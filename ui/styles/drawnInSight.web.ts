import type { ViewStyle } from 'react-native';

// The height is a guess, and counts until the card has been in sight.
export const drawnInSight = { contentVisibility: 'auto', containIntrinsicHeight: 'auto 500px' } as ViewStyle;
