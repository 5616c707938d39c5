/**
 * The id of an entry in a list that only grows: "{type}-{ms}-{random}". The random end keeps two entries of the same
 * moment from being merged into one.
 */
export function createEntryId(type: string, time = Date.now()): string {
  return `${type}-${time}-${Math.random().toString(36).slice(2, 8)}`;
}
