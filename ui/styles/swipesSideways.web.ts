/** Keeps the browser from using the swipe for its own Back, or for selecting text. */
export const SWIPES_SIDEWAYS = { touchAction: 'pan-y', userSelect: 'none' };

/**
 * Keeps the browser from scrolling when the user swipes sideways. Otherwise, the browser would still be scrolling after a quick
 * swipe, and the next tap would only stop the scrolling. Browsers allow `preventDefault` only if it is called at the finger's first
 * movement.
 */
export function claimSwipes(view: HTMLElement | null): () => void {
  let start: Touch | undefined;
  function begin({ touches }: TouchEvent) {
    start = touches[0];
  }
  function claim(event: TouchEvent) {
    const now = event.touches[0];
    if (!start || !now || !event.cancelable) return;
    if (Math.abs(now.clientX - start.clientX) > Math.abs(now.clientY - start.clientY)) event.preventDefault();
  }
  view?.addEventListener('touchstart', begin, { passive: true });
  view?.addEventListener('touchmove', claim, { passive: false });
  return () => {
    view?.removeEventListener('touchstart', begin);
    view?.removeEventListener('touchmove', claim);
  };
}
