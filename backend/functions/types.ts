import type { Caller } from '@/backend/access/rules';
import type { Accounts } from '@/backend/accounts/types';
import type { Fields, RecordStore } from '@/backend/records';

export type CallErrorCode =
  | 'invalid-argument'
  | 'failed-precondition'
  | 'unauthenticated'
  | 'permission-denied'
  | 'not-found'
  | 'already-exists'
  | 'resource-exhausted'
  | 'unavailable';

/** An error whose message is shown to the user unchanged. Any other error reaches the client as "INTERNAL". */
export class CallError extends Error {
  constructor(
    readonly code: CallErrorCode,
    message: string,
  ) {
    super(message);
    this.name = 'CallError';
  }
}

export interface CallContext {
  caller: Caller;
  records: RecordStore;
  accounts: Accounts;
  now: Date;
}

/** Any `Timestamp` in the result is sent as `{ seconds, nanoseconds }`. */
export type ServerFunction = (input: Fields, context: CallContext) => Promise<unknown>;
