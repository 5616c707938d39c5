/** For a view that follows a finger sideways. Phones leave that to the responder. */
export const SWIPES_SIDEWAYS = {};
