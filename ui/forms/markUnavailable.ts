import type { View } from 'react-native';

/** Phones take `aria-disabled` from the control itself. */
export function markUnavailable(_control: View | null, _isUnavailable: boolean) {}
