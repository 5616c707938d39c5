import type { Role, AccessibilityRole } from 'react-native';

/** Phones and tablets press by themselves whatever has the focus. */
export function pressBySpace(_role: Role | AccessibilityRole): object {
  return {};
}
