import { findLocalBackend } from '@/records/connection/localBackend';
import { hostedProject, LOCAL_PROJECT } from '@/records/connection/settings';

const LOCAL_FILE = new RegExp(`^https?://[^/]+(?=/v0/b/${LOCAL_PROJECT.storageBucket}/o/)`, 'i');

const HOSTED_FILES = `https://firebasestorage.googleapis.com/v0/b/${hostedProject?.storageBucket}/o/`;

/**
 * Whether the URL belongs to a file in the app's own storage. Users can put any other URL into a record. If the app loaded such a
 * URL automatically, the owner of that server would learn who looks at the record, when and from where.
 */
export function isStoredFile(address: string): boolean {
  return hostedProject ? address.startsWith(HOSTED_FILES) : LOCAL_FILE.test(address);
}

/**
 * Returns the URL at which this device can reach a stored file. Use it wherever a file is opened or shown. Hosted URLs are the same
 * on all devices. A URL of the local backend contains the host and port that were used for the upload, but on a phone "localhost"
 * is the phone itself, and the port may have changed since.
 */
export function toReachableUrl(address: string): string {
  if (hostedProject) return address;
  const { host, port } = findLocalBackend();
  return address.replace(LOCAL_FILE, `http://${host}:${port}`);
}
