import { type Fields, type RecordStore, Timestamp } from '@/backend/records';

const DAY_MS = 86_400_000;
const WRITES_AT_ONCE = 2000;

/** Ids and names, by the field that holds them in a record. */
export type Links = Record<string, string | string[]>;

/**
 * Makes copies that belong elsewhere and are so many days older. Whatever the original holds in one of the fields of
 * `links` is replaced wherever else it stands: in histories, in routes, in the records below it.
 */
export function createCopier(original: Fields, links: Links, daysOlder: number): (data: Fields) => Fields {
  const replacements = new Map<unknown, string | undefined>(
    Object.entries(links).flatMap(([field, fresh]) =>
      [original[field]].flat().flatMap((old, index) => (old ? [[old, [fresh].flat()[index]] as const] : [])),
    ),
  );
  const replace = (text: string) => replacements.get(text) ?? text;

  function copy(value: unknown): unknown {
    if (typeof value === 'string') {
      return value.startsWith('/') ? value.split('/').map(replace).join('/') : replace(value);
    }
    if (value instanceof Timestamp) return Timestamp.fromMillis(value.toMillis() - daysOlder * DAY_MS);
    if (Array.isArray(value)) return value.map(copy);
    if (value?.constructor !== Object) return value;
    return Object.fromEntries(Object.entries(value).map(([field, inner]) => [field, copy(inner)]));
  }
  return (data) => copy(data) as Fields;
}

/** Stores any number of records without asking a rule. */
export async function putRecords(records: RecordStore, all: [path: string, data: Fields][]) {
  for (let from = 0; from < all.length; from += WRITES_AT_ONCE) {
    // oxlint-disable-next-line no-await-in-loop -- all in one commit would take far more memory
    await records.commit(all.slice(from, from + WRITES_AT_ONCE).map(([set, data]) => ({ set, data })));
  }
}

/** The item for a running number: after the last one comes the first again. */
export function nth<Item>(items: readonly Item[], index: number): Item {
  if (items.length === 0) throw new Error('There is no record to copy, or none for it to belong to.');
  return items[index % items.length]!;
}
