import { useDeferredValue } from 'react';

const NONE: readonly never[] = [];

/** Returns the same items. When they change, the first `visibleCount` render immediately, and the others right after them. */
export function useVisibleFirst<Item>(items: readonly Item[], visibleCount: number): Item[] {
  const following = useDeferredValue(items, NONE);
  return [...items.slice(0, visibleCount), ...following.slice(visibleCount, items.length)];
}
