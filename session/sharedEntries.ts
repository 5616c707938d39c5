import { EntryChangedError } from '@/session/errors';
import { rememberUnheard } from '@/session/unheardSteps';
import { isSame } from '@/values/isSame';
import { normalizeText } from '@/values/text';

/** Guards entries that several people change. `names` is what an error calls them. */
export function guardEntries<Entries extends object>(names: Record<keyof Entries & string, string>) {
  const unheard = rememberUnheard<Partial<Entries>>();
  return {
    /**
     * To be called before `changed` is written. Refuses to replace what somebody else has entered since the form began
     * with `shown`, which is left out once he has been told.
     */
    check(
      recordId: string,
      { changed, shown, stored }: { changed: Partial<Entries>; shown?: Entries; stored: Entries },
    ) {
      for (const name in changed) {
        const [now, before] = [stored[name], shown?.[name]];
        const isOwn = unheard.find(recordId, (sent) => name in sent && isSame(sent[name], now)) !== null;
        if (shown && !isOwn && !isSame(now, before) && !isSame(now, changed[name])) {
          throw new EntryChangedError(names[name], normalizeText(now));
        }
      }
      unheard.add(recordId, changed);
    },
    /** To be called once they are stored. */
    forget: unheard.forget,
  };
}
