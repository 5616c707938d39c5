import { Linking } from 'react-native';
import { toReachableAddress } from '@/session/fileAddress';

/**
 * Opens a stored address in the browser or the system's viewer. Addresses come from records that other people write, so
 * nothing but web pages is opened: no phone calls, no other apps.
 */
export async function openWebAddress(address: string): Promise<void> {
  if (!/^https?:\/\//i.test(address)) throw new Error(`Unable to open URL: ${address}`);
  await Linking.openURL(toReachableAddress(address));
}
