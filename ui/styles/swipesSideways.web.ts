/** A browser would take the swipe for its own Back, or for marking text. */
export const SWIPES_SIDEWAYS = { touchAction: 'pan-y', userSelect: 'none' };

/**
 * After a quick swipe a browser flings, unseen, and spends the next tap on stopping that. It lets a page claim the swipe
 * only at its first move, which is too short for the view to be following yet.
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
