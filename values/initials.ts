/** The first letters of a name's first two words. A name of one word gives so many letters of its own. */
export function getInitials(name: string, ofOneWord: 1 | 2 = 2): string {
  const [first = [], second] = name
    .split(/\s+/)
    .filter(Boolean)
    .map((word) => Array.from(word));
  return (second ? [first[0], second[0]] : first.slice(0, ofOneWord)).join('').toUpperCase();
}
