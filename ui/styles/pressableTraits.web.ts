import type { KeyboardEvent } from 'react';
import type { AccessibilityRole } from 'react-native';

/**
 * A browser calls a chosen button "pressed"; only tabs and options are "selected". And only buttons answer to the space
 * bar by themselves, though people expect it of switches, tabs and check boxes too.
 */
export function pressableTraits(role: AccessibilityRole, selected?: boolean) {
  if (role === 'button') return { 'aria-pressed': selected };
  return { 'aria-selected': selected, onKeyDown: role === 'link' ? undefined : pressBySpace };
}

function pressBySpace(event: KeyboardEvent<HTMLElement>) {
  if (event.key !== ' ' || event.target !== event.currentTarget) return;
  event.preventDefault();
  event.currentTarget.click();
}
