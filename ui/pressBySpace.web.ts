import type { KeyboardEvent } from 'react';
import type { Role, AccessibilityRole } from 'react-native';

/** In the browser only buttons answer to the space bar; switches, tabs and check boxes are expected to as well. */
export function pressBySpace(role: Role | AccessibilityRole) {
  if (role === 'button' || role === 'link') return {};
  return {
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      if (event.key !== ' ' || event.target !== event.currentTarget) return;
      event.preventDefault();
      event.currentTarget.click();
    },
  };
}
