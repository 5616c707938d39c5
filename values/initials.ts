/** Returns the first letters of a name's first two words, or the first `singleWordLetters` letters of a single word. */
export function getInitials(name: string, singleWordLetters: 1 | 2 = 2): string {
  const [first = [], second] = name
    .split(/\s+/)
    .filter(Boolean)
    .map((word) => Array.from(word));
  return (second ? [first[0], second[0]] : first.slice(0, singleWordLetters)).join('').toUpperCase();
}
