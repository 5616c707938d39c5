import { useRef } from 'react';
import type { Press } from '@/session/unheardSteps';
import { drawId } from '@/session/writes';
import { useAction } from '@/ui/useAction';
import { isSame } from '@/values/isSame';

/**
 * An action that stores a form's entries as a new record, under the id of its press. A press that failed may have been
 * stored all the same. So unchanged entries keep their id, and a second press stores no second record; changed entries
 * get a new one, so that the last version is stored too. That holds also when they return to an earlier version: the one
 * in between may be what is stored.
 */
export function useSending<Entries>(
  send: (entries: Entries, press: Press) => Promise<unknown>,
  onError?: NoInfer<(error: unknown, entries: Entries) => unknown>,
) {
  const failed = useRef<{ entries: Entries; id: string }[]>([]);

  return useAction(async (entries: Entries) => {
    let attempt = failed.current.at(-1);
    if (!attempt || !isSame(attempt.entries, entries)) {
      attempt = { entries, id: drawId() };
      failed.current.push(attempt);
    }
    const earlierIds = failed.current.slice(0, -1).map(({ id }) => id);
    await send(entries, { id: attempt.id, earlierIds });
    failed.current = [];
  }, onError);
}
