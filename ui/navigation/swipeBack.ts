/** Keeps a page from being left by a swipe, since nothing can ask before. Only iOS has that swipe. */
export function useSwipeLock(_isWanted: boolean) {}

/** For a page with swipes of its own: it is left only by those that begin at the screen's edge. */
export function useOwnSwipes() {}
