import type { Caller } from '@/backend/access/rules';

export type VerifyIdToken = (token: string | null | undefined) => Caller | null;

/** Who is behind a connection that may last for hours. */
export interface Identity {
  /** Null when nobody is signed in. */
  caller: Caller | null;
  /** There is a token, but it was never a valid one. */
  isForged: boolean;
  /** The token was valid and isn't any more. */
  hasEnded(): boolean;
}

export function identify(
  headers: Record<string, string | string[] | undefined>,
  verify: VerifyIdToken,
): Identity {
  const token = /^Bearer (.+)$/i.exec(String(headers.authorization ?? ''))?.[1] ?? null;
  const caller = token ? verify(token) : null;
  return {
    caller,
    isForged: token !== null && caller === null,
    hasEnded: () => caller !== null && verify(token) === null,
  };
}
