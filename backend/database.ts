import { mkdirSync } from 'node:fs';
import { join } from 'node:path';

import Database from 'libsql';

export type { Database } from 'libsql';

/**
 * The one SQLite file of the backend; every part keeps its own tables in it. Without a folder it lives in memory.
 * What a statement has stored when it returns survives a power cut.
 */
export function openDatabase(folder: string | null): Database.Database {
  if (folder) mkdirSync(folder, { recursive: true, mode: 0o700 });
  const database = new Database(folder ? join(folder, 'backend.db') : ':memory:');
  database.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA busy_timeout = 2000;');
  return database;
}
