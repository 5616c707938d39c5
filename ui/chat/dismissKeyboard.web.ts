/** In a browser every scroll counts as a drag, even the one to the end when the reply box gets the focus. */
export const DISMISS_KEYBOARD = 'none';
