import { toDate } from '@/values/storedTimes';

/** A new list by any stored time, which is read once for each item. Those without one come last, equal ones as given. */
export function sortNewestFirst<Item>(items: readonly Item[], timeOf: (item: Item) => unknown): Item[] {
  return items
    .map((item) => ({ item, time: toDate(timeOf(item))?.getTime() || 0 }))
    .sort((one, other) => other.time - one.time)
    .map(({ item }) => item);
}

/** Of the items with one key only the first stays. */
export function keepFirstOfEach<Item>(items: readonly Item[], keyOf: (item: Item) => string): Item[] {
  const seen = new Set<string>();
  return items.filter((item) => {
    const key = keyOf(item);
    return !seen.has(key) && seen.add(key);
  });
}
