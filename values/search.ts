/** What a search looks through: the texts that are there, one after the other. A long list makes it once for each item. */
export function toSearchText(...texts: (string | null | undefined)[]): string {
  return texts.filter(Boolean).join(' ').toLowerCase();
}

/** Whether the texts, read one after the other, hold what is searched for. */
export function matchesSearch(search: string, ...texts: (string | null | undefined)[]): boolean {
  return toSearchText(...texts).includes(toNeedle(search));
}

/** The items whose prepared `searchText` holds what is searched for. */
export function filterBySearch<Item extends { searchText: string }>(
  items: readonly Item[],
  search: string,
): Item[] {
  const needle = toNeedle(search);
  return needle === '' ? items.slice() : items.filter(({ searchText }) => searchText.includes(needle));
}

function toNeedle(search: string): string {
  return search.trim().toLowerCase();
}
