import { NO_NETWORK } from '@/records/errors';

type ErrorMessages = Record<string, string> & { other: string };

const WRONG_CREDENTIALS = 'The email or password you entered is incorrect. Check your details and try again.';
const INVALID_EMAIL = 'That email address doesn’t look right. Check it and try again.';

export const PASSWORD_RULE =
  'Use at least 10 characters with an uppercase letter, lowercase letter, and number.';

const LOGIN_ERRORS: ErrorMessages = {
  'auth/invalid-credential': WRONG_CREDENTIALS,
  'auth/user-not-found': WRONG_CREDENTIALS,
  'auth/wrong-password': WRONG_CREDENTIALS,
  'auth/invalid-email': INVALID_EMAIL,
  'auth/user-disabled': 'This account has been disabled. Contact Tavrel support for assistance.',
  'auth/too-many-requests': 'Too many sign-in attempts. Wait a few minutes, then try again.',
  'auth/network-request-failed': NO_NETWORK,
  other: 'Sign-in didn’t go through. Try again in a moment.',
};

const PASSWORD_RESET_ERRORS: ErrorMessages = {
  'auth/invalid-email': INVALID_EMAIL,
  'auth/too-many-requests': 'Too many reset requests. Wait a few minutes, then try again.',
  'auth/network-request-failed': NO_NETWORK,
  other: 'The reset link couldn’t be sent right now. Try again in a moment.',
};

const SIGNUP_ERRORS: ErrorMessages = {
  'auth/email-already-in-use':
    'An account with this email already exists. Sign in instead, or use "Forgot password?" to recover it.',
  'auth/invalid-email': INVALID_EMAIL,
  'auth/weak-password': PASSWORD_RULE,
  'auth/network-request-failed': NO_NETWORK,
  'auth/too-many-requests': 'Too many attempts. Wait a few minutes, then try again.',
  other: 'Your account couldn’t be created right now. Try again in a moment.',
};

export function getLoginErrorMessage(code?: string): string {
  return findMessage(code, LOGIN_ERRORS);
}

export function getPasswordResetErrorMessage(code?: string): string {
  return findMessage(code, PASSWORD_RESET_ERRORS);
}

export function getSignupErrorMessage(code?: string): string {
  return findMessage(code, SIGNUP_ERRORS);
}

function findMessage(code: string | undefined, messages: ErrorMessages): string {
  return (code?.startsWith('auth/') && messages[code]) || messages.other;
}
