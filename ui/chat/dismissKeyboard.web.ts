/**
 * In browsers, every scroll counts as a drag. When the reply box gets the focus, the thread scrolls to its end, and this would
 * close the keyboard again.
 */
export const DISMISS_KEYBOARD = 'none';
