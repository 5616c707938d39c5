import { Linking } from 'react-native';
import { toReachableAddress } from '@/records/files/fileAddress';

/** Stored URLs can come from other people, so only web pages may be opened: no phone calls, no other apps. */
export function isWebAddress(address: string): boolean {
  return /^https?:\/\//i.test(address);
}

/** Opens a stored URL in the browser or the system's viewer. */
export async function openWebAddress(address: string): Promise<void> {
  if (!isWebAddress(address)) throw new Error(`Unable to open URL: ${address}`);
  await Linking.openURL(toReachableAddress(address));
}
