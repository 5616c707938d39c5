/** Browsers always report the size of a picked file, and read no others. */
export function readFileSize(_uri: string): number | null {
  return null;
}
