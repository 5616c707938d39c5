/** The measure `signIn` tells how far below it the page is; the walk `entering` fails above it. */
export const SIGN_IN_SCRIPT_LIMIT_MB = 3.1;
