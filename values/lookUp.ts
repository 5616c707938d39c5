/** Looks up a stored key in a table. `table[word]` alone would also find "constructor", which every object inherits. */
export function lookUp<Value>(table: Readonly<Record<string, Value>>, word: string): Value | undefined {
  return Object.hasOwn(table, word) ? table[word] : undefined;
}
