import type { View } from 'react-native';

// Only browsers are used with the Tab key.

/** Whether the device has real keys, so that no on-screen keyboard covers the page when a field gets the focus. */
export const HAS_KEYS: boolean = false;

/** Call it before the app is drawn. */
export function watchFocus() {}

/** Makes the next Tab lead to the first control of the page in front. */
export function focusPage() {}

/** Call it when a page with a name has come to the front. */
export function arriveAtPage() {}

/** Moves the focus to the wrong field when the form was sent with a key. */
export function focusWrongField(_field: View) {}

/** Makes the next Tab lead to the first control at the place to which a key has scrolled the page. */
export function focusPlace(_place: View) {}
