import { toDate } from '@/values/storedTimes';

/** Returns a copy that is sorted by time, the newest first. `timeOf` may return any stored time. Items without a time come last. */
export function sortNewestFirst<Item>(items: readonly Item[], timeOf: (item: Item) => unknown): Item[] {
  return items
    .map((item) => ({ item, time: toDate(timeOf(item))?.getTime() || 0 }))
    .sort((one, other) => other.time - one.time)
    .map(({ item }) => item);
}

/** Keeps only the first item with each key. */
export function uniqueBy<Item>(items: readonly Item[], keyOf: (item: Item) => string): Item[] {
  const seen = new Set<string>();
  return items.filter((item) => {
    const key = keyOf(item);
    return !seen.has(key) && seen.add(key);
  });
}
