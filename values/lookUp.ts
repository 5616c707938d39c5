/** What a table says of a stored word. `table[word]` would answer "constructor" with what every object inherits. */
export function lookUp<Value>(table: Readonly<Record<string, Value>>, word: string): Value | undefined {
  return Object.hasOwn(table, word) ? table[word] : undefined;
}
