import { isSame } from '@/values/isSame';

// A press can be stored although it seemed to fail, because its answer was lost: it was stored "unheard". Whoever presses
// again before his page shows that must neither be refused nor read that somebody else has changed the record. So steps
// that compare the stored record with what the page has shown remember here what they have sent.

/** Remembers, by record, what was sent from this device and may be stored unheard. */
export function rememberUnheard<Sent>() {
  const byRecord = new Map<string, Sent[]>();
  return {
    /** To be called before it is sent. */
    add(recordId: string, sent: Sent) {
      byRecord.set(recordId, [...(byRecord.get(recordId) ?? []), sent]);
    },
    /** The last one that has arrived, as `isStored` tells by the stored record. */
    find: (recordId: string, isStored: (sent: Sent) => boolean) =>
      byRecord.get(recordId)?.findLast(isStored) ?? null,
    /** Whether just this was sent. */
    has: (recordId: string, sent: unknown) =>
      byRecord.get(recordId)?.some((other) => isSame(other, sent)) ?? false,
    /** To be called after a success: the page shows the record as it is stored now. */
    forget: (recordId: string) => void byRecord.delete(recordId),
  };
}
