import { EntryChangedError } from '@/session/errors';
import { rememberUnheard } from '@/session/unheardSteps';
import { isSame } from '@/values/isSame';
import { normalizeText } from '@/values/text';

/** Guards entries that several people change. `names` is what an error calls them. */
export function guardEntries<Entries extends object>(names: Record<keyof Entries & string, string>) {
  /** What was sent from this device, and what its user was told that somebody else has entered. */
  const known = rememberUnheard<Partial<Entries>>();
  return {
    /**
     * To be called before `changed` is written. Refuses to replace what somebody else has entered since the form began
     * with `shown`, until he who does it has been told of that.
     */
    check(
      recordId: string,
      { changed, shown, stored }: { changed: Partial<Entries>; shown: Entries; stored: Entries },
    ) {
      for (const name in changed) {
        const now = stored[name];
        const isKnown = known.find(recordId, (entries) => name in entries && isSame(entries[name], now));
        if (!isKnown && !isSame(now, shown[name]) && !isSame(now, changed[name])) {
          const told: Partial<Entries> = {};
          told[name] = now;
          known.add(recordId, told);
          throw new EntryChangedError(names[name], normalizeText(now));
        }
      }
      known.add(recordId, changed);
    },
    /** To be called once they are stored. The page may not show them yet. */
    noteStored(recordId: string) {
      const last = known.find(recordId, () => true);
      known.forget(recordId);
      if (last) known.add(recordId, last);
    },
  };
}
