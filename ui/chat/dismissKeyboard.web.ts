/** A browser takes every scroll for a drag, also the one to the end when the reply box has just got the focus. */
export const DISMISS_KEYBOARD = 'none';
