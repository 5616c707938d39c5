import { findLocalBackend } from '@/session/localBackend';
import { hostedProject, LOCAL_PROJECT } from '@/session/settings';

const LOCAL_FILE = new RegExp(`^https?://[^/]+(?=/v0/b/${LOCAL_PROJECT.storageBucket}/o/)`, 'i');

/**
 * The address of a stored file as this device reaches it, for whatever opens or shows one. A hosted address is the same
 * for everybody. One of the local backend names the host and port at which it was reached when the file came: "localhost"
 * to a phone is the phone itself, and the port may be another today.
 */
export function toReachableAddress(address: string): string {
  if (hostedProject) return address;
  const { host, port } = findLocalBackend();
  return address.replace(LOCAL_FILE, `http://${host}:${port}`);
}
