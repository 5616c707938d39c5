import { auth } from '@/records/connection/backend';
import { codeOf } from '@/records/errors';

/** What the documents, the server functions and the files call it. */
const ENDED = /(^|\/)unauthenticated$/;
const DENIED = /(^|\/)(permission-denied|unauthorized)$/;

/** With a new token the client library connects again, and pages load again: one that is always denied would never rest. */
const PAUSE_MS = 60_000;

let isLooking = false;
let lastLook = -Infinity;
const followers = new Set<() => void>();

/**
 * Every load, signal and action of a page that fails passes here. A denial can mean that the session has ended or that
 * the person's role has changed, and then no other try would help. Asking for a new token makes the client library sign
 * out when there is none; otherwise whoever follows this reads the profile again.
 */
export function heedFailure(error: unknown): void {
  const code = codeOf(error);
  const isDue = ENDED.test(code) || (DENIED.test(code) && performance.now() - lastLook > PAUSE_MS);
  if (isDue && !isLooking) void lookAgain();
}

/** The same for a listener that had been answered. It doesn't begin again by itself, and a role can change back within the pause. */
export function heedLostAccess(error: unknown): void {
  lastLook = -Infinity;
  heedFailure(error);
}

export function followDenials(onDenial: () => void) {
  followers.add(onDenial);
  return () => void followers.delete(onDenial);
}

async function lookAgain() {
  isLooking = true;
  lastLook = performance.now();
  try {
    await auth.currentUser?.getIdToken(true);
    if (auth.currentUser) for (const tell of followers) tell();
  } catch (error) {
    console.warn('The session was denied:', error);
  }
  isLooking = false;
}
