import { createCollections } from '@/backend/database/collections';
import { DocumentError } from '@/backend/database/errors';
import type { Document } from '@/backend/database/paths';
import type { Query } from '@/backend/database/query';
import type { Value, ValueMap } from '@/backend/database/values';
import { applyWrite, type Write } from '@/backend/database/writes';
import type { Database } from '@/backend/sqlite';

export interface Change {
  path: string;
  before: Document | null;
  after: Document | null;
  /** Of the commit: see `DocumentStore`. */
  version: number;
  /** What the clock showed then, in microseconds: the time that the record gets. */
  time: number;
}

export interface CommitResult {
  version: number;
  /** For each write. */
  results: {
    /** Version of the record; null when there is none any more. */
    updated: number | null;
    transformResults: Value[];
  }[];
  /** Resolves when the commit is on the disk. Nobody may be told of it before. */
  saved: Promise<void>;
}

/** Looks at all changes of a commit before any of them counts, and throws to refuse them. */
type CommitCheck = (changes: Change[], writes: Write[]) => void;

export interface DocumentStore {
  /**
   * Of the last commit. It is the time in microseconds unless the clock was ahead once: it never goes back, or clients
   * would take news for old.
   */
  readonly version: number;
  get(path: string): Document | null;
  run(query: Query): Document[];
  /** What stands in each record, as JSON. */
  texts: () => Iterable<string>;
  /** Paths of the collections with this last segment, wherever they lie. */
  collectionsNamed(id: string): Iterable<string>;
  /** All writes or none. They count in memory at once; commits that arrive together share one wait for the disk. */
  commit(writes: Write[], check?: CommitCheck): CommitResult;
  /** Ends that wait now: for readers, who must not see what a power cut could take back. */
  save: () => void;
  /** What has become of every record changed after that version; null when nobody knows any more. */
  changesSince(version: number): Change[] | null;
  /** Hears of changes once they are on the disk. */
  onChange(listener: (changes: Change[]) => void): () => void;
}

interface Batch {
  changes: Change[];
  saved: Promise<void>;
  succeed: () => void;
  fail: (error: Error) => void;
}

/** Within a moment versions and times are the same, so that the times of quick commits keep their order. */
const MOMENT = 1_000_000;

const MAX_CHANGES = 40_000;
/** In characters: far fewer changes of large records would fill the memory too. */
const MAX_LOG_SIZE = 64 * 1024 * 1024;

export function createDocumentStore(database: Database): DocumentStore {
  database.exec(`
    CREATE TABLE IF NOT EXISTS documents (path TEXT PRIMARY KEY, fields TEXT, created INTEGER, updated INTEGER);
    CREATE TABLE IF NOT EXISTS documents_version (id INTEGER PRIMARY KEY CHECK (id = 1), version INTEGER);
  `);
  const putRow = database.prepare('INSERT OR REPLACE INTO documents VALUES (?, ?, ?, ?)');
  const deleteRow = database.prepare('DELETE FROM documents WHERE path = ?');
  const putVersion = database.prepare('INSERT OR REPLACE INTO documents_version VALUES (1, ?)');

  const collections = createCollections();
  for (const row of database
    .prepare('SELECT path, fields, created, updated FROM documents')
    .raw()
    .iterate()) {
    const [path, fields, created, updated] = row as [string, string, number, number];
    collections.put(path, { path, fields: JSON.parse(fields) as ValueMap, created, updated });
  }
  const stored = database.prepare('SELECT version FROM documents_version').get() as
    | { version: number }
    | undefined;
  // Never earlier than a client has heard, not even after the data was deleted.
  let version = Math.max(stored?.version ?? 0, Date.now() * 1000);
  // Clients hear of this one, and may come back with it after the next start.
  putVersion.run(version);

  /** Committed, but not on the disk yet. */
  let batch: Batch | null = null;
  const firstVersion = version;
  /** The last changes, oldest first; all that came after `logStart` are there. */
  let log: Change[] = [];
  let logStart = version;
  let logSize = 0;
  const listeners = new Set<(changes: Change[]) => void>();

  function commit(writes: Write[], check?: CommitCheck): CommitResult {
    const now = Date.now() * 1000;
    const next = Math.max(version + 1, now);
    const time = next - now < MOMENT ? next : now;
    const changes = new Map<string, Change>();
    const results = writes.map((write) => {
      const before = collections.get(write.path);
      const change = changes.get(write.path) ?? {
        path: write.path,
        before,
        after: before,
        version: next,
        time,
      };
      const { document, transformResults } = applyWrite(write, change.after, next, time);
      changes.set(write.path, { ...change, after: document });
      return { updated: document?.updated ?? null, transformResults };
    });
    check?.([...changes.values()], writes);

    version = next;
    batch ??= openBatch();
    for (const change of changes.values()) {
      if (change.after?.updated === change.before?.updated) continue;
      collections.put(change.path, change.after);
      batch.changes.push(change);
    }
    return { version, results, saved: batch.saved };
  }

  function openBatch(): Batch {
    const opened: Batch = { changes: [], saved: Promise.resolve(), succeed: () => {}, fail: () => {} };
    opened.saved = new Promise((resolve, reject) => {
      opened.succeed = resolve;
      opened.fail = reject;
    });
    // Whoever waits for it hears of the failure; nobody has to.
    opened.saved.catch(() => {});
    // Whatever else this turn of the event loop brings in comes along.
    setImmediate(save);
    return opened;
  }

  function save() {
    if (!batch) return;
    const { changes, succeed, fail } = batch;
    batch = null;
    const net = netChanges(changes);
    try {
      logSize += writeRows(net);
    } catch (error) {
      console.error('Changes could not be written to the disk:', error);
      for (const { path, before } of net) collections.put(path, before);
      fail(new DocumentError('UNAVAILABLE', 'The changes could not be stored.'));
      return;
    }
    for (const change of net) log.push(change);
    // A client from before then gets its whole result again.
    if (log.length > MAX_CHANGES || logSize > MAX_LOG_SIZE) {
      log = [];
      logSize = 0;
      logStart = version;
    }
    succeed();
    for (const listener of listeners) {
      try {
        listener(net);
      } catch (error) {
        console.error('A change could not be passed on:', error);
      }
    }
  }

  /** Returns how much text that was. */
  const writeRows = database.transaction((changes: Change[]): number => {
    let size = 0;
    for (const { path, after } of changes) {
      if (!after) {
        deleteRow.run(path);
        continue;
      }
      const text = JSON.stringify(after.fields);
      putRow.run(path, text, after.created, after.updated);
      size += text.length;
    }
    putVersion.run(version);
    return size;
  });

  return {
    get version() {
      return version;
    },
    get: collections.get,
    run: collections.run,
    *texts() {
      for (const row of database.prepare('SELECT fields FROM documents').raw().iterate()) {
        yield (row as [string])[0];
      }
    },
    collectionsNamed: collections.named,
    commit,
    save,
    changesSince(since) {
      save();
      // Nothing has changed between the two. Any version between them comes from newer data, in whose place these were put.
      const from = since === stored?.version ? firstVersion : since;
      if (!(from >= logStart && from <= version)) return null;
      let start = log.length;
      while (start > 0 && log[start - 1]!.version > from) start--;
      return netChanges(log.slice(start));
    },
    onChange(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}

/** One change for each record, from its first state to its last. */
function netChanges(changes: Change[]): Change[] {
  const net = new Map<string, Change>();
  for (const change of changes) {
    net.set(change.path, { ...change, before: (net.get(change.path) ?? change).before });
  }
  return [...net.values()].filter(({ before, after }) => before !== after);
}
