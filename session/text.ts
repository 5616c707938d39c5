/** The text of any stored value: nothing becomes the empty text, everything else is trimmed. */
export function normalizeText(value: unknown): string {
  // oxlint-disable-next-line typescript/no-base-to-string -- records may hold anything; its text form is what counts
  return value === null || value === undefined ? '' : String(value).trim();
}
