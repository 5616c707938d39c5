import { localBackendAddress } from '@/session/settings';
import type { BackendAddress } from './localBackend';

const DEFAULT_PORT = 8150;

/**
 * The exported build is served by the backend itself, the development build by Expo's server beside it.
 * Browsers allow six connections to one host name, and each tab holds up to two: so every tab uses a name of its own.
 */
export function findLocalBackend(): BackendAddress {
  const [host, port] = localBackendAddress.split(':');
  const name = host || window.location.hostname;
  const isThisMachine = name === 'localhost' || name === '127.0.0.1';
  return {
    host: name,
    documentsHost: isThisMachine ? `t${Math.random().toString(36).slice(2, 10)}.localhost` : undefined,
    port: Number(port || (__DEV__ ? DEFAULT_PORT : window.location.port) || DEFAULT_PORT),
  };
}
