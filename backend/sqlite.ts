import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'libsql';

export type { Database } from 'libsql';

/**
 * Opens the backend's only SQLite file, in which each part of the backend has its own tables. Without a folder, the database is
 * kept in memory. Once a statement returns, its changes survive a power failure.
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
 * Prevents a second backend from using the folder, because it wouldn't see what the first one keeps in memory. The operating system
 * releases the lock when the process ends, even after a crash.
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
