import { useEffect, useEffectEvent } from 'react';

/** Escape, wherever the focus is, unless an open dialog or a field takes it. */
export function useEscapeKey(isWanted: boolean, onEscape: () => void) {
  const escape = useEffectEvent(onEscape);
  useEffect(() => {
    if (!isWanted) return undefined;
    const listener = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && !event.defaultPrevented) escape();
    };
    // Dialogs listen on the body, which hears it first.
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, [isWanted]);
}
