import { drawId } from '@/records/writes';

// A press can be stored although it seemed to fail, because its answer was lost. So whatever it stores carries its id, and
// the next press brings the ids of those before it: whoever presses again must neither be refused nor read that somebody
// else has changed the record.

/** One press of a button, as `useSending` and `usePresses` hand it on. */
export interface Press {
  /** Names the record or entry that the press stores. The same entries keep it when they are sent again. */
  id: string;
  /** The ids of failed presses with other entries, which may be stored all the same. */
  earlierIds: readonly string[];
}

export function firstPress(id = drawId()): Press {
  return { id, earlierIds: [] };
}

/** Whether the press has stored this id, or one of those before it has. */
export function isOwn({ id, earlierIds }: Press, storedId: string | null | undefined): boolean {
  return Boolean(storedId) && (storedId === id || earlierIds.includes(storedId!));
}
