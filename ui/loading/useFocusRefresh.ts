import { useRef, useState } from 'react';
import { useOnReturn } from '@/ui/loading/useOnReturn';

const MIN_INTERVAL_MS = 60_000;

/**
 * Refreshes a screen when the user returns to it, but not each time within a short while. The time counts from the
 * opening, because the screen's own first load covers that. For a load use `reloadOnFocus` of `useLoad`.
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
