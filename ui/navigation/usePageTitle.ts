/**
 * Names the browser's tab, and for screen readers the page, while the screen is in front. The title of a `frame` counts
 * until its page sets one.
 */
export function usePageTitle(_title: string | undefined, _by: 'page' | 'frame' = 'page') {}
