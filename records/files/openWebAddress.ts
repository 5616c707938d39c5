import { Linking } from 'react-native';
import { toReachableAddress } from '@/records/files/fileAddress';

/** Addresses come from records that other people write, so only web pages are opened: no phone calls, no other apps. */
export function isWebAddress(address: string): boolean {
  return /^https?:\/\//i.test(address);
}

/** Opens a stored address in the browser or the system's viewer. */
export async function openWebAddress(address: string): Promise<void> {
  if (!isWebAddress(address)) throw new Error(`Unable to open URL: ${address}`);
  await Linking.openURL(toReachableAddress(address));
}
