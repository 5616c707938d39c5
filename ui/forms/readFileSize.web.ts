/** Browsers always tell a picked file's size, and read no others. */
export function readFileSize(_uri: string): number | null {
  return null;
}
