/** A browser takes every scroll for a drag, also the one to the end when the reply box has just got the focus. */
export const DISMISS_KEYBOARD = 'none';

/** A browser's field of several lines has to be told to begin with one, and to grow. */
export const GROWS_WITH_TEXT = { style: { fieldSizing: 'content' }, rows: 1 };
