import { useRef } from 'react';
import { drawId } from '@/session/writes';
import { useAction } from '@/ui/useAction';
import { isSame } from '@/values/isSame';

/**
 * An action that stores what stands in a form as a new record, under an id that it is given. A press that failed may have
 * been stored all the same. So unchanged entries keep their id, and a second press makes no twin; changed ones get
 * another, and what was typed last is stored too.
 */
export function useSending<Entries>(
  send: (entries: Entries, id: string) => Promise<unknown>,
  onError?: NoInfer<(error: unknown, entries: Entries) => unknown>,
) {
  const failed = useRef<{ entries: Entries; id: string }[]>([]);

  return useAction(async (entries: Entries) => {
    let attempt = failed.current.find((earlier) => isSame(earlier.entries, entries));
    if (!attempt) {
      attempt = { entries, id: drawId() };
      failed.current.push(attempt);
    }
    await send(entries, attempt.id);
    failed.current = [];
  }, onError);
}
