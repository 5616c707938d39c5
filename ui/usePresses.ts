import { useRef } from 'react';
import type { Press } from '@/records/presses';
import { ArrivedError } from '@/records/refusals';
import { drawId } from '@/records/writes';
import { reloadShownPage } from '@/ui/loading/useLoad';
import { isSame } from '@/values/isSame';

/**
 * Makes presses of one form, or of all buttons that decide about one record. A press that failed may have been stored all
 * the same. So unchanged entries keep their id, and a second press stores nothing twice; changed entries get a new one, and
 * bring the ids of the presses before them. That holds also when they return to an earlier version: the one in between may
 * be what is stored. What the page lists by now is heard of: other entries are then a new record.
 */
export function usePresses(listed: readonly { id: string }[] = []) {
  const failed = useRef<{ entries: unknown; id: string }[]>([]);

  /**
   * `entries` is all that makes this press another one than the last, also what it decides about: after a colleague's step, or
   * on another day, the same words are a new press.
   */
  async function send<Result>(entries: unknown, write: (press: Press) => Promise<Result>): Promise<Result> {
    let attempt = failed.current.at(-1);
    if (!attempt || !isSame(attempt.entries, entries)) {
      attempt = { entries, id: drawId() };
      failed.current.push(attempt);
    }
    const isListed = (id: string) => listed.some((record) => record.id === id);
    const earlierIds = failed.current.slice(0, -1).flatMap(({ id }) => (isListed(id) ? [] : id));
    return write({ id: attempt.id, earlierIds }).then(
      (result) => {
        failed.current = [];
        return result;
      },
      (error: unknown) => {
        if (showArrived(error)) failed.current = [];
        throw error;
      },
    );
  }
  return { send };
}

/** Whether a press was refused because an earlier one has arrived after all. The page in front then shows what that has stored. */
export function showArrived(error: unknown): boolean {
  const hasArrived = error instanceof ArrivedError;
  if (hasArrived) reloadShownPage();
  return hasArrived;
}
