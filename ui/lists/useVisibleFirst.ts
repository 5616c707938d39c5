import { useDeferredValue } from 'react';

const NONE: readonly never[] = [];

/**
 * Speeds up the rendering of a long list. After a change, the first `visibleCount` items are rendered immediately, and the others
 * right after them.
 */
export function useVisibleFirst<Item>(items: readonly Item[], visibleCount: number): Item[] {
  const following = useDeferredValue(items, NONE);
  return [...items.slice(0, visibleCount), ...following.slice(visibleCount, items.length)];
}
