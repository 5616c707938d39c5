/** Phones have all pages on board. */
export function preloadPages(_folders: string[]) {}
