import { findLocalBackend } from '@/records/connection/localBackend';
import { hostedProject, LOCAL_PROJECT } from '@/records/connection/settings';

const LOCAL_FILE = new RegExp(`^https?://[^/]+(?=/v0/b/${LOCAL_PROJECT.storageBucket}/o/)`, 'i');

const HOSTED_FILES = `https://firebasestorage.googleapis.com/v0/b/${hostedProject?.storageBucket}/o/`;

/**
 * Whether an address is that of a file in the app's own store. Whoever writes a record can put any other into it, and would
 * learn who looks at it, when and from where, if it were loaded unasked.
 */
export function isStoredFile(address: string): boolean {
  return hostedProject ? address.startsWith(HOSTED_FILES) : LOCAL_FILE.test(address);
}

/**
 * The address at which this device reaches a stored file, for whatever opens or shows one. A hosted address is the same
 * for everybody. An address of the local backend contains the host and port under which it was reached at the upload.
 * But "localhost" means the phone itself on a phone, and the port may have changed since.
 */
export function toReachableAddress(address: string): string {
  if (hostedProject) return address;
  const { host, port } = findLocalBackend();
  return address.replace(LOCAL_FILE, `http://${host}:${port}`);
}
