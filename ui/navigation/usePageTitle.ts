/**
 * Sets the title of the browser's tab while the screen is in front. The title of a `frame` counts until its page sets
 * one.
 */
export function usePageTitle(_title: string | undefined, _by: 'page' | 'frame' = 'page') {}
