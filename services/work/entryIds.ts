/**
 * The id of an entry in a list that grows by array union: "{type}-{ms}-{random}". The random end keeps two entries of
 * the same moment from being merged into one.
 */
export function createEntryId(type: string): string {
  return `${type}-${Date.now()}-${Math.random().toString(36).slice(2, 8)}`;
}
