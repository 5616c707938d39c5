import { useRef } from 'react';
import { drawId } from '@/session/writes';
import { useAction } from '@/ui/useAction';
import { isSame } from '@/values/isSame';

/**
 * An action that stores a form's entries as a new record, under an id that it gets. A press that failed may have been
 * stored all the same. So unchanged entries keep their id, and a second press stores no second record; changed entries
 * get a new id, so that the last version is stored too. That holds for a change back as well: what was sent in between may
 * stand there by now.
 */
export function useSending<Entries>(
  /** `earlierIds` are those of failed presses with other entries, for records that the new one corrects. */
  send: (entries: Entries, id: string, earlierIds: string[]) => Promise<unknown>,
  onError?: NoInfer<(error: unknown, entries: Entries) => unknown>,
) {
  const failed = useRef<{ entries: Entries; id: string }[]>([]);

  return useAction(async (entries: Entries) => {
    let attempt = failed.current.at(-1);
    if (!attempt || !isSame(attempt.entries, entries)) {
      attempt = { entries, id: drawId() };
      failed.current.push(attempt);
    }
    const { id } = attempt;
    const earlierIds = failed.current.slice(0, -1).map((earlier) => earlier.id);
    await send(entries, id, earlierIds);
    failed.current = [];
  }, onError);
}
