/** Only browsers need a region that is there before its text. */
export function LiveRegion() {
  return null;
}

/**
 * Has screen readers read out a text when it appears and when it changes, unless another page covers it. Returns what
 * the element that shows the text needs for it.
 */
export function useSpoken(text: string | null | undefined) {
  return { 'aria-live': text ? 'polite' : 'off' } as const;
}
