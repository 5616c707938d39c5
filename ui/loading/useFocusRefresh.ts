import { useRef, useState } from 'react';
import { useOnReturn } from '@/ui/loading/useOnReturn';

const MIN_INTERVAL_MS = 60_000;

/**
 * Refreshes a screen to which the user comes back, but not on every quick back-and-forth. The clock starts with the
 * screen, whose own first load covers its first showing. For a load, `reloadOnFocus` of `useLoad` does it.
 */
export function useFocusRefresh(refresh: () => unknown, minIntervalMs = MIN_INTERVAL_MS) {
  const [openedAt] = useState(Date.now);
  const lastRunAt = useRef(openedAt);
  useOnReturn(() => {
    const now = Date.now();
    if (now - lastRunAt.current < minIntervalMs) return;
    lastRunAt.current = now;
    refresh();
  });
}
