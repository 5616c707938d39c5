import type { View } from 'react-native';

// Only browsers are worked with the Tab key.

/** The device has real keys: no keyboard comes up over the page when a field gets the focus. */
export const HAS_KEYS: boolean = false;

/** Before the app is drawn. */
export function watchFocus() {}

/** The next Tab leads to the first control of the page in front. */
export function focusPage() {}

/** Takes somebody who has sent a form by a key to the field that is wrong. */
export function focusWrongField(_field: View) {}

/** When a key has scrolled the page to a place, the next Tab leads to the first control there. */
export function focusPlace(_place: View) {}
