import { collectionOf, type Document, idOf } from '@/backend/database/paths';
import type { Query } from '@/backend/database/query';
import type { Change, DocumentStore } from '@/backend/database/store';

interface CachedResult {
  result: unknown;
  reads: Reads;
  /** The latest version of the store for which the result is known to be current. */
  version: number;
  usedAt: number;
}

/** How long a result is kept after its last use. Open pages request their results more often than this. */
const MAX_UNUSED_MS = 2 * 60_000;

/**
 * Caches results that are computed from many records. The cache remembers which records and queries a result was computed from, and
 * recomputes the result once they have changed.
 */
export function createResultCache(store: DocumentStore) {
  const results = new Map<string, CachedResult>();
  /** The records and queries that the current computation has read so far. */
  let currentReads: Reads | null = null;

  function computeCached<Result>(key: string, make: (last: Result | undefined) => Result): Result {
    const now = Date.now();
    const last = results.get(key);
    results.delete(key);
    for (const [otherKey, { usedAt }] of results) if (usedAt < now - MAX_UNUSED_MS) results.delete(otherKey);

    const changes = store.changesSince(last?.version ?? store.version);
    let result = last?.result as Result;
    let resultReads = last?.reads;
    if (!resultReads || !changes || resultReads.areAffectedBy(changes)) {
      currentReads = resultReads = createReads();
      try {
        result = make(result);
      } finally {
        currentReads = null;
      }
    }
    results.set(key, { result, reads: resultReads, version: store.version, usedAt: now });
    return result;
  }

  return {
    /** Must be called for every read of a path or a query. */
    trackRead: (read: string | Query) => currentReads?.add(read),
    computeCached,
  };
}

type Reads = ReturnType<typeof createReads>;

function createReads() {
  const paths = new Set<string>();
  /** Queries, keyed by the path of their collection. Collection group queries are keyed by the name of the collections. */
  const queries = new Map<string, Query[]>();
  const finds = (key: string, document: Document) =>
    queries.get(key)?.some((query) => query.matches(document)) ?? false;
  return {
    add(read: string | Query) {
      if (typeof read === 'string') paths.add(read);
      else queries.set(read.collection, [...(queries.get(read.collection) ?? []), read]);
    },
    areAffectedBy: (changes: Change[]) =>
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
