/** "1 file", "2 files"; "3 activities" with the plural given. */
export function countOf(count: number, one: string, many = `${one}s`): string {
  return `${count} ${count === 1 ? one : many}`;
}

/** A percentage as a whole number from 0 to 100; 0 when the whole is 0. */
export function toPercent(part: number, whole: number): number {
  return whole > 0 ? Math.round((part * 100) / whole) : 0;
}
