/** Saves a table as a file. Returns whether it could: only browsers can. */
export function saveCsv(_fileName: string, _text: string): boolean {
  return false;
}
