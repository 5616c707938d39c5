/** The text of any stored value: nothing becomes the empty text, everything else is trimmed. */
export function normalizeText(value: unknown): string {
  if (value === null || value === undefined) return '';
  try {
    // oxlint-disable-next-line typescript/no-base-to-string -- records may hold anything; its text form is what counts
    return String(value).trim();
  } catch {
    // A map with a field "toString" has none. One such record must not take a whole list along.
    return '';
  }
}

/** The same in lower case, for stored words such as a status or a kind. */
export function normalizeWord(value: unknown): string {
  return normalizeText(value).toLowerCase();
}

/** A field that records may lack or hold empty; it is stored as null then. */
export type OptionalText = string | null | undefined;

/** The text of fields that hold null instead of an empty one. */
export function textOrNull(value: unknown): string | null {
  return normalizeText(value) || null;
}

/** The first of these that isn't empty; the empty text when all are. `false` is empty too: a condition may stand before a text. */
export function firstText(...values: unknown[]): string {
  for (const value of values) {
    const text = value === false ? '' : normalizeText(value);
    if (text) return text;
  }
  return '';
}

/** For fields that take a whole number. */
export function keepDigits(text: string): string {
  return text.replace(/\D/g, '');
}

export function normalizeEmail(value: unknown): string {
  return normalizeWord(value);
}

export function isValidEmail(value: unknown): boolean {
  return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(normalizeEmail(value));
}
