import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';

const MIN_INTERVAL_MS = 60_000;

/**
 * Refreshes a screen to which the user comes back, but not on every quick back-and-forth. The clock starts with the
 * screen, whose own first load covers its first showing.
 */
export function useFocusRefresh(refresh: () => unknown, minIntervalMs = MIN_INTERVAL_MS) {
  const [openedAt] = useState(Date.now);
  const lastRunAt = useRef(openedAt);
  const latestRefresh = useRef(refresh);
  useEffect(() => {
    latestRefresh.current = refresh;
  });

  useFocusEffect(
    useCallback(() => {
      const now = Date.now();
      if (now - lastRunAt.current < minIntervalMs) return;
      lastRunAt.current = now;
      latestRefresh.current();
    }, [minIntervalMs]),
  );
}
