import { File } from 'expo-file-system';

/** A local file's size in bytes, or null when it is unknown. */
export function readFileSize(uri: string): number | null {
  try {
    const { exists, size } = new File(uri);
    return exists ? size : null;
  } catch {
    return null;
  }
}
