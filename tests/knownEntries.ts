import { type Edit, learnFrom } from '@/records/edits';
import type { Press } from '@/records/presses';
import { drawId } from '@/records/writes';
import { isSame } from '@/values/isSame';

/** Sends entries as a form does: it keeps what its user knows of the record. One for a new record begins with nothing. */
export function beginForm<Entries extends object>(begun?: Entries) {
  let shown = begun;
  let known: Partial<Entries>[] = shown ? [shown] : [];
  return async function send<Result>(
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

/** The first press of a form that began with these entries. */
export function firstEdit<Entries extends object>(begun: Entries, changed: Partial<Entries>): Edit<Entries> {
  return { entries: { ...begun, ...changed }, known: [begun] };
}

/**
 * Makes the presses of one page, as after failures: each brings the ids of those before it, and the same entries are the same
 * press.
 */
export function beginPage(): (entries?: unknown) => Press {
  const presses: (Press & { entries: unknown })[] = [];
  return (entries) => {
    const last = presses.at(-1);
    if (last && entries !== undefined && isSame(last.entries, entries)) return last;
    const press = { id: drawId(), earlierIds: presses.map(({ id }) => id), entries };
    presses.push(press);
    return press;
  };
}
