import type { View } from 'react-native';

/** For a view that follows a finger sideways. On phones the responder takes care of that. */
export const SWIPES_SIDEWAYS = {};

/** Stops the system from reacting to swipes on the view, until the returned function is called. */
export function claimSwipes(_view: View | null): () => void {
  return () => {};
}
