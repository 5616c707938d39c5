/** Formats a count: "1 file", "2 files". Pass `many` for an irregular plural, as in "3 activities". */
export function formatCount(count: number, one: string, many = `${one}s`): string {
  return `${count} ${count === 1 ? one : many}`;
}

/**
 * Like `formatCount`, but derives the singular from the plural: `formatPluralCount(1, 'files for review')` returns "1 file for
 * review".
 */
export function formatPluralCount(count: number, things: string): string {
  const one = things.replace(/(ies|s)(?= (for|in) |$)/, (ending) => (ending === 'ies' ? 'y' : ''));
  return formatCount(count, one, things);
}

/** Returns a percentage as an integer from 0 to 100, or 0 if `whole` is 0. */
export function toPercent(part: number, whole: number): number {
  return whole > 0 ? Math.round((part * 100) / whole) : 0;
}
