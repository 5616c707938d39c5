import type { AccessibilityRole, PressableProps } from 'react-native';

/** How screen readers learn that a button is the chosen one of several. */
export function pressableTraits(_role: AccessibilityRole, selected?: boolean): PressableProps {
  return selected === undefined ? {} : { 'aria-selected': selected };
}
