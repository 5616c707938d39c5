import { type Edit, learnFrom } from '@/session/edits';
import type { Press } from '@/session/presses';
import { drawId } from '@/session/writes';

/** Stores entries as a form does: it keeps what its user knows of the record. One for a new record begins with nothing. */
export function beginForm<Entries extends object>(begun?: Entries) {
  let shown = begun;
  let known: Partial<Entries>[] = shown ? [shown] : [];
  return async function store<Result>(
    changed: Partial<Entries>,
    write: (edit: Edit<Entries>) => Promise<Result>,
  ): Promise<Result> {
    const entries = { ...shown, ...changed } as Entries;
    try {
      const result = await write({ entries, known });
      shown = begun && entries;
      known = shown ? [shown] : [];
      return result;
    } catch (error) {
      known = [...known, ...learnFrom(error, changed)];
      throw error;
    }
  };
}

/** Makes the presses of one page. Each brings the ids of those before it, as after failures. */
export function beginPage(): () => Press {
  const ids: string[] = [];
  return () => {
    const press = { id: drawId(), earlierIds: [...ids] };
    ids.push(press.id);
    return press;
  };
}
