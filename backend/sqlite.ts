import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'libsql';

export type { Database } from 'libsql';

/**
 * The one SQLite file of the backend; every part keeps its own tables in it. Without a folder it lives in memory.
 * What a statement has stored when it returns survives a power cut.
 */
export function openDatabase(folder: string | null): { database: Database.Database; close: () => void } {
  if (!folder) {
    const database = new Database(':memory:');
    return { database, close: () => void database.close() };
  }
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const lock = lockFolder(folder);
  const database = new Database(join(folder, 'backend.db'));
  database.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;');
  return {
    database,
    close() {
      database.exec('PRAGMA wal_checkpoint(TRUNCATE);');
      database.close();
      lock.exec('ROLLBACK');
      lock.close();
    },
  };
}

export class FolderInUseError extends Error {}

/**
 * A second backend would not see what the first one keeps in memory. The system ends the lock together with the
 * process, however that ends.
 */
function lockFolder(folder: string) {
  const lock = new Database(join(folder, 'lock.db'));
  try {
    lock.exec('BEGIN EXCLUSIVE');
    return lock;
  } catch (error) {
    throw new FolderInUseError(`Another backend is already running on the data in ${folder}.`, {
      cause: error,
    });
  }
}
