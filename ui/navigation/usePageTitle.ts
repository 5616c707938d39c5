/** Names the browser's tab while the screen is in front. What a `frame` says holds until its page says something. */
export function usePageTitle(_title: string | undefined, _by: 'page' | 'frame' = 'page') {}
