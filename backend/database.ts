import { mkdirSync } from 'node:fs';
import { join } from 'node:path';

import Database from 'libsql';

export type { Database } from 'libsql';

/**
 * The one SQLite file of the backend; every part keeps its own tables in it. Without a folder it lives in memory.
 * What a statement has stored when it returns survives a power cut.
 */
export function openDatabase(folder: string | null): Database.Database {
  if (!folder) return new Database(':memory:');
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const database = new Database(join(folder, 'backend.db'));
  try {
    // Exclusive, because a second backend would not see what this one keeps in memory.
    database.exec('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;');
    database.exec('BEGIN IMMEDIATE; COMMIT;');
  } catch (error) {
    const { code } = error as { code?: string };
    if (!code?.startsWith('SQLITE_BUSY')) throw error;
    throw new Error(`Another backend is already running on the data in ${folder}.`, { cause: error });
  }
  return database;
}
