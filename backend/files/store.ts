import { createHash, randomUUID } from 'node:crypto';
import { mkdirSync, readdirSync } from 'node:fs';
import { open, readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type Database from 'libsql';

export interface StoredFile {
  path: string;
  /** Name on the disk: drawn here, never taken from a client. */
  diskName: string;
  size: number;
  contentType: string;
  md5: string;
  /** Whoever holds it may read the file. */
  token: string;
  metadata: string;
  createdAt: number;
}

export const digest = (content: Buffer) => createHash('md5').update(content).digest('base64');

export type FileStore = ReturnType<typeof createFileStore>;

/** Files and what is known about them. Without a folder they are kept in memory. */
export function createFileStore(database: Database.Database, dataFolder: string | null) {
  database.exec(`
    CREATE TABLE IF NOT EXISTS files (
      path TEXT PRIMARY KEY,
      diskName TEXT NOT NULL,
      size INTEGER NOT NULL,
      contentType TEXT NOT NULL,
      md5 TEXT NOT NULL,
      token TEXT NOT NULL,
      metadata TEXT NOT NULL,
      createdAt INTEGER NOT NULL
    )`);
  const find = database.prepare('SELECT * FROM files WHERE path = ?');
  const replace = database.prepare('INSERT OR REPLACE INTO files VALUES (?, ?, ?, ?, ?, ?, ?, ?)');
  const remove = database.prepare('DELETE FROM files WHERE path = ?');
  const bytes = dataFolder ? diskBytes(join(dataFolder, 'files')) : memoryBytes();
  bytes.keepOnly(
    new Set(
      database
        .prepare('SELECT diskName FROM files')
        .all()
        .map((row) => (row as StoredFile).diskName),
    ),
  );

  const get = (path: string) => (find.get(path) ?? null) as StoredFile | null;

  return {
    get,
    read: (file: StoredFile) => bytes.read(file.diskName),
    async save(path: string, content: Buffer, contentType: string, metadata: object): Promise<StoredFile> {
      const file = {
        path,
        diskName: randomUUID(),
        size: content.length,
        contentType,
        md5: digest(content),
        token: randomUUID(),
        metadata: JSON.stringify(metadata),
        createdAt: Date.now(),
      };
      let previous: StoredFile | null;
      try {
        await bytes.write(file.diskName, content);
        previous = get(path);
        replace.run(...Object.values(file));
      } catch (error) {
        // What was written would keep a full disk full.
        await bytes.remove(file.diskName).catch(console.error);
        throw error;
      }
      if (previous) await bytes.remove(previous.diskName);
      return file;
    },
    async remove(file: StoredFile) {
      remove.run(file.path);
      await bytes.remove(file.diskName);
    },
  };
}

interface Bytes {
  read(name: string): Promise<Buffer>;
  write(name: string, content: Buffer): Promise<void>;
  remove(name: string): Promise<void>;
  /** Clears away what an interrupted upload or deletion left behind. */
  keepOnly(names: Set<string>): void;
}

function diskBytes(folder: string): Bytes {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  return {
    read: (name) => readFile(join(folder, name)),
    async write(name, content) {
      const file = await open(join(folder, name), 'wx', 0o600);
      try {
        await file.writeFile(content);
        await file.sync();
      } finally {
        await file.close();
      }
    },
    remove: (name) => rm(join(folder, name), { force: true }),
    keepOnly(names) {
      for (const name of readdirSync(folder)) {
        if (!names.has(name)) rm(join(folder, name), { force: true }).catch(console.error);
      }
    },
  };
}

function memoryBytes(): Bytes {
  const contents = new Map<string, Buffer>();
  return {
    read: async (name) => contents.get(name) ?? Buffer.alloc(0),
    async write(name, content) {
      contents.set(name, content);
    },
    async remove(name) {
      contents.delete(name);
    },
    keepOnly: () => {},
  };
}
