import type { AccessibilityRole, PressableProps } from 'react-native';

/** Tells screen readers that a button is the chosen one of several. */
export function pressableTraits(_role: AccessibilityRole, selected?: boolean): PressableProps {
  return selected === undefined ? {} : { 'aria-selected': selected };
}
