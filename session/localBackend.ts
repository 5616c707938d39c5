import Constants from 'expo-constants';
import { localBackendAddress } from '@/session/settings';

const DEFAULT_PORT = 8150;

export interface BackendAddress {
  /** For accounts, files and server functions. */
  host: string;
  /** For the document database, which holds connections open. */
  documentsHost: string;
  port: number;
}

/** Phones reach the local backend on the machine that serves them the app. */
export function findLocalBackend(): BackendAddress {
  const [host, port] = (localBackendAddress || Constants.expoConfig?.hostUri || '').split(':');
  const name = host || '127.0.0.1';
  return { host: name, documentsHost: name, port: localBackendAddress && port ? Number(port) : DEFAULT_PORT };
}
