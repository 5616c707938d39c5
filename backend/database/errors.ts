/** Maps each kind of error to its code in the client's protocol and its HTTP status. */
const KINDS = {
  INVALID_ARGUMENT: [3, 400],
  NOT_FOUND: [5, 404],
  ALREADY_EXISTS: [6, 409],
  PERMISSION_DENIED: [7, 403],
  FAILED_PRECONDITION: [9, 400],
  UNIMPLEMENTED: [12, 501],
  UNAVAILABLE: [14, 503],
  UNAUTHENTICATED: [16, 401],
} as const;

export type ErrorStatus = keyof typeof KINDS;

/** An error that the client receives, with its status and message. */
export class DocumentError extends Error {
  constructor(
    readonly status: ErrorStatus,
    message: string,
  ) {
    super(message);
    this.name = 'DocumentError';
  }

  get code() {
    return KINDS[this.status][0];
  }

  get httpStatus() {
    return KINDS[this.status][1];
  }
}

/** The record isn't in the state that the write expects. */
export class PreconditionError extends DocumentError {
  constructor(
    status: ErrorStatus,
    message: string,
    readonly path: string,
  ) {
    super(status, `${message}: ${path}`);
  }
}

/**
 * Turns any exception into an error that the client treats as final. After an internal error, the client would retry the request
 * forever, and all its later writes would have to wait.
 */
export function asDocumentError(error: unknown): DocumentError {
  if (error instanceof DocumentError) return error;
  console.error('A request to the documents failed:', error);
  return new DocumentError('INVALID_ARGUMENT', 'The request could not be carried out.');
}

export function toErrorBody({ httpStatus, status, message }: DocumentError) {
  return { error: { code: httpStatus, status, message } };
}
