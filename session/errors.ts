import { FirebaseError } from 'firebase/app';
import { normalizeText } from '@/values/text';

export const NO_NETWORK = 'No internet connection. Check your network and try again.';

/** The documents' word for it, and that of the files. */
const UNREACHABLE = ['unavailable', 'storage/retry-limit-exceeded'];

/** Throws the error again. What the client library says without network is meant for developers, not for people. */
export function explainNoNetwork(error: unknown): never {
  if (error instanceof FirebaseError && UNREACHABLE.includes(error.code)) error.message = NO_NETWORK;
  throw error;
}

/** What the backend calls the error, like "auth/wrong-password" or "permission-denied"; empty for errors of others. */
export function codeOf(error: unknown): string {
  const code = (error as { code?: unknown } | null | undefined)?.code;
  return typeof code === 'string' ? code : '';
}

/** The error's own sentence, for what the services throw; `fallback` when it has none. */
export function messageOf(error: unknown, fallback: string): string {
  return normalizeText((error as { message?: unknown } | null | undefined)?.message) || fallback;
}
