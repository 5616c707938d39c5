import { normalizeWord } from '@/values/text';

/** What a search looks through: the texts that are there, one after the other. A long list makes it once for each item. */
export function toSearchText(...texts: (string | null | undefined)[]): string {
  return texts.filter(Boolean).join(' ').toLowerCase();
}

/** Whether the texts, read one after the other, hold what is searched for. */
export function matchesSearch(search: string, ...texts: (string | null | undefined)[]): boolean {
  return toSearchText(...texts).includes(normalizeWord(search));
}

/** Whether one of the texts holds it by itself: nothing is found across the end of one and the start of the next. */
export function matchesOneText(search: string, texts: readonly unknown[]): boolean {
  const needle = normalizeWord(search);
  return needle === '' || texts.some((text) => normalizeWord(text).includes(needle));
}

/** The items whose prepared `searchText` holds what is searched for. */
export function filterBySearch<Item extends { searchText: string }>(
  items: readonly Item[],
  search: string,
): Item[] {
  const needle = normalizeWord(search);
  return needle === '' ? items.slice() : items.filter(({ searchText }) => searchText.includes(needle));
}
