/** Returns the extension of a file name in capitals, such as "PDF", or null if there is none. */
export function inferFileType(name: string): string | null {
  return /\.([^.]+)$/.exec(name.trim())?.[1]?.toUpperCase() ?? null;
}

const UNITS = ['B', 'KB', 'MB', 'GB'];

/** Formats a file size, such as "1.5 KB" or "25 MB". */
export function formatFileSize(bytes: number | null | undefined): string {
  if (!bytes || bytes < 0) return 'Unknown size';
  let [size, unit] = [bytes, 0];
  while (size >= 1024 && unit < UNITS.length - 1) [size, unit] = [size / 1024, unit + 1];
  return `${size.toFixed(size >= 10 || unit === 0 ? 0 : 1)} ${UNITS[unit]}`;
}
