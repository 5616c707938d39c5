import { File } from 'expo-file-system';

/** A local file's size in bytes, or null when it can't be told. */
export function readFileSize(uri: string): number | null {
  try {
    const { exists, size } = new File(uri);
    return exists ? size : null;
  } catch {
    return null;
  }
}
