/** Returns the entries whose values differ from those in `before`. */
export function findChanged<Entries extends object>(entries: Entries, before: Entries): Partial<Entries> {
  const changed: Partial<Entries> = {};
  for (const name in entries) if (!isSame(entries[name], before[name])) changed[name] = entries[name];
  return changed;
}

export function pick<Entries extends object>(
  entries: Partial<Entries>,
  names: readonly (keyof Entries)[],
): Partial<Entries> {
  const picked = Object.entries(entries).filter(([name]) => names.includes(name as keyof Entries));
  return Object.fromEntries(picked) as Partial<Entries>;
}

/** Compares dates, arrays and plain objects by their content. Other objects, such as files, are only equal to themselves. */
export function isSame(one: unknown, other: unknown): boolean {
  if (one instanceof Date && other instanceof Date) return one.getTime() === other.getTime();
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((item, index) => isSame(item, other[index]));
  }
  if (!isPlainObject(one) || !isPlainObject(other)) return Object.is(one, other);
  return Object.keys({ ...one, ...other }).every((name) => isSame(one[name], other[name]));
}

function isPlainObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;
}
