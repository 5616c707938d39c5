/** Keeps a page from being left by a swipe, which nothing can ask about. Only iOS has that. */
export function useSwipeLock(_isWanted: boolean) {}
