import { rememberUnheard } from '@/session/unheardSteps';
import { isSame } from '@/values/isSame';

// Several people can change the same entry of a record. Nobody may replace what a colleague has entered without knowing
// of it.

interface Change<Entries> {
  /** What is about to be written. */
  changed: Partial<Entries>;
  /** The record as it stood on the page when its user changed it. */
  shown: Entries;
  stored: Entries;
}

/**
 * Remembers, by record, the entries that this device's user knows of although his page may not show them: those that he
 * has sent himself, and those of colleagues that he was told of.
 */
export function rememberEntries() {
  const known = rememberUnheard<Record<string, unknown>>();
  const add = (recordId: string, entries: object) => known.add(recordId, { ...entries });

  function isKnown(recordId: string, name: string, entry: unknown): boolean {
    return known.find(recordId, (entries) => name in entries && isSame(entries[name], entry)) !== null;
  }

  /** To be called once what was added last is stored. The page may not show it yet. */
  function noteStored(recordId: string) {
    const last = known.find(recordId, () => true);
    known.forget(recordId);
    if (last) add(recordId, last);
  }

  return {
    ...known,
    add,
    isKnown,
    noteStored,
    /**
     * The first of the entries that would replace what a colleague has entered unseen. Its user is about to be told, so his
     * next press may replace it.
     */
    findUnseen<Entries extends object>(recordId: string, { changed, shown, stored }: Change<Entries>) {
      for (const name in changed) {
        const now = stored[name];
        const isOthers = !isSame(now, shown[name]) && !isSame(now, changed[name]);
        if (isOthers && !isKnown(recordId, name, now)) {
          add(recordId, { [name]: now });
          return name;
        }
      }
      return undefined;
    },
  };
}
