import { useRef, useState } from 'react';
import { useOnReturn } from '@/ui/loading/useOnReturn';

const MIN_INTERVAL_MS = 60_000;

/**
 * Refreshes a page when the user returns to it, but at most once per `minIntervalMs`. Opening the page counts as the first refresh.
 * For data from `useLoad`, use the option `reloadOnFocus` instead.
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
