import { expectAnswerToAction } from '@/records/connection/standstill';

// What follows an action, such as its e-mails, waits for a network: late is better than never. Nobody waits with it.

const waiting = new Set<() => void>();

/** To be called when something that follows an action finds no network. */
export function noteNoNetwork(): void {
  for (const leave of waiting) leave();
}

/**
 * Waits for what follows an action, so that "sent" is true when the user reads it. Without a network it goes on by
 * itself. Its failure is only logged.
 */
export async function waitWhileOnline(followUp: Promise<unknown>, failure: string): Promise<void> {
  let leave = () => {};
  const noNetwork = new Promise<void>((resolve) => {
    leave = resolve;
  });
  waiting.add(leave);
  const end = followUp.catch((error: unknown) => console.warn(failure, error));
  await expectAnswerToAction(Promise.race([end, noNetwork])).catch(() => {});
  waiting.delete(leave);
}

const followers = new Set<() => void>();

/** To be called when an action fails for want of a network. It may be stored all the same, without what follows it. */
export function noteLostAction(): void {
  for (const follow of followers) follow();
}

/** Follows such actions until the returned function is called. */
export function followLostActions(onLost: () => void): () => void {
  followers.add(onLost);
  return () => void followers.delete(onLost);
}
