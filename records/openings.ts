import type { Press } from '@/records/presses';
import { toMillis } from '@/values/storedTimes';

// Some forms open something with other people, such as a conversation. What they have opened stays under the id of their
// first press, and until somebody answers the next press may put it in other words. The access rules use this file too, so it
// doesn't know the backend.

export function getOpenedId({ id, earlierIds }: Press): string {
  return earlierIds[0] ?? id;
}

/** Whether nobody has answered it or decided about it. To have read it is no answer. */
export function isUnanswered(opened: { createdAt?: unknown; updatedAt?: unknown }): boolean {
  const createdAt = toMillis(opened.createdAt);
  return createdAt > 0 && createdAt === toMillis(opened.updatedAt);
}
