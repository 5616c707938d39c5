/** A browser would take the swipe for its own Back, or for marking text. */
export const SWIPES_SIDEWAYS = { touchAction: 'pan-y', userSelect: 'none' };
