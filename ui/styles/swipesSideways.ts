import type { View } from 'react-native';

/** For a view that follows a finger sideways. Phones leave that to the responder. */
export const SWIPES_SIDEWAYS = {};

/** Keeps the system from acting on the view's own swipes, until the returned function is called. */
export function claimSwipes(_view: View | null): () => void {
  return () => {};
}
