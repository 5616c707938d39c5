/** Saves a CSV file. Only browsers can do this, so it returns false elsewhere. */
export function saveCsv(_fileName: string, _text: string): boolean {
  return false;
}
