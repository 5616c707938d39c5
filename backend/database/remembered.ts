import { collectionOf, type Document, idOf } from '@/backend/database/paths';
import type { Query } from '@/backend/database/query';
import type { Change, DocumentStore } from '@/backend/database/store';

interface Remembered {
  answer: unknown;
  reads: Reads;
  /** Of the store, when the answer was last found to be right. */
  version: number;
  usedAt: number;
}

/** Longer than the pauses between two questions of an open page: then nobody wants it any more. */
const KEPT_MS = 2 * 60_000;

/**
 * Remembers what was worked out from many records. Each change is held against what had been read for it, so nobody has to
 * say what an answer depends on.
 */
export function createRememberedAnswers(store: DocumentStore) {
  const all = new Map<string, Remembered>();
  let reads: Reads | null = null;

  function remember<Answer>(key: string, make: (last: Answer | undefined) => Answer): Answer {
    const now = Date.now();
    const last = all.get(key);
    all.delete(key);
    for (const [old, { usedAt }] of all) if (usedAt < now - KEPT_MS) all.delete(old);

    const changes = store.changesSince(last?.version ?? store.version);
    let answer = last?.answer as Answer;
    let own = last?.reads;
    if (!own || !changes || own.areTouchedBy(changes)) {
      reads = own = createReads();
      try {
        answer = make(answer);
      } finally {
        reads = null;
      }
    }
    all.set(key, { answer, reads: own, version: store.version, usedAt: now });
    return answer;
  }

  return {
    /** To be told of each reading. */
    note: (read: string | Query) => reads?.add(read),
    remember,
  };
}

type Reads = ReturnType<typeof createReads>;

function createReads() {
  const paths = new Set<string>();
  /** By collection, and those of collection groups by its last segment. */
  const queries = new Map<string, Query[]>();
  const finds = (key: string, document: Document) =>
    queries.get(key)?.some((query) => query.matches(document)) ?? false;
  return {
    add(read: string | Query) {
      if (typeof read === 'string') paths.add(read);
      else queries.set(read.collection, [...(queries.get(read.collection) ?? []), read]);
    },
    areTouchedBy: (changes: Change[]) =>
      changes.some(({ path, before, after }) => {
        const collection = collectionOf(path);
        return (
          paths.has(path) ||
          [before, after].some(
            (document) =>
              document !== null && (finds(collection, document) || finds(idOf(collection), document)),
          )
        );
      }),
  };
}
