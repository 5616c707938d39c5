// The standard fonts of a PDF have the letters of Western Europe and a few signs. Everything else that people write
// takes a plain form which reads the same, or none at all.

/** Other plain forms come from the letter itself: "ọ" is an "o" with a dot, "₂" a small "2". */
const PLAIN_FORMS = new Map(
  "₦N ≤<= ≥>= ≈~ −- ‐- ′' →-> μµ ʼ’ ƁB ɓb ƊD ɗd ƘK ƙk ƳY ƴy ĐD đd ŁL łl ıi"
    .split(' ')
    .map(([letter, ...plain]) => [letter, plain.join('')]),
);

/** Without the strokes through a sign: they turn it into its opposite, as in "≠". */
const ACCENTS = /[\u0300-\u0333\u0339-\u036F]/g;
const SUPERSCRIPTS = /[¹²³\u2070-\u207F]+/g;
const INVISIBLE = /[\p{Cc}\p{Cf}\uFE0F]/gu;

/** The text in letters that are known. Those that have no such form are left out, and added to `missing`. */
export function toPrintable(text: string, known: ReadonlySet<number>, missing: Set<string>): string {
  const isKnown = (letters: string) =>
    Array.from(letters).every((letter) => known.has(letter.codePointAt(0)!));
  function spell(letter: string): string {
    if (isKnown(letter)) return letter;
    const plain = Array.from(
      letter.normalize('NFKD').replace(ACCENTS, ''),
      (part) => PLAIN_FORMS.get(part) ?? part,
    );
    if (isKnown(plain.join(''))) return plain.join('');
    missing.add(letter);
    return '';
  }
  const written = text
    .normalize('NFC')
    .replace(/\s+/g, ' ')
    .replace(INVISIBLE, '')
    .trim()
    // "10⁶" isn't 106.
    .replace(SUPERSCRIPTS, (power) => (isKnown(power) ? power : `^${power.normalize('NFKD')}`));
  return Array.from(written, spell).join('');
}
