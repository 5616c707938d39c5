import { useDeferredValue } from 'react';

const NONE: readonly never[] = [];

/** The same items. But when they change, those in sight do so at once and don't wait for the others, which follow right after. */
export function useInSightFirst<Item>(items: readonly Item[], countInSight: number): Item[] {
  const following = useDeferredValue(items, NONE);
  return [...items.slice(0, countInSight), ...following.slice(countInSight, items.length)];
}
