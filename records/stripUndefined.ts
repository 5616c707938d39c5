/**
 * Returns a copy without undefined values, because the database rejects them. Also removes them from nested objects and arrays.
 * Other objects stay as they are, for example times and `serverTimestamp()`.
 */
export function stripUndefined<Value>(value: Value): Value {
  if (Array.isArray(value)) {
    const entries: unknown[] = value;
    return entries.filter((entry) => entry !== undefined).map(stripUndefined) as Value;
  }
  if (!isPlainMap(value)) return value;
  const entries = Object.entries(value).filter(([, entry]) => entry !== undefined);
  return Object.fromEntries(entries.map(([key, entry]) => [key, stripUndefined(entry)])) as Value;
}

function isPlainMap(value: unknown): value is object {
  if (typeof value !== 'object' || value === null) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}
