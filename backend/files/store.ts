import { createHash, randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, renameSync, rmSync } from 'node:fs';
import { open, readFile, rename, rm } from 'node:fs/promises';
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

const DAY = 24 * 60 * 60_000;

/** Around a path that stands alone in a JSON text, and around the encoded one in an address. */
const BOUNDS = /["\\?]|\/o\//;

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
  const findOlder = database.prepare('SELECT * FROM files WHERE createdAt < ?');
  const bytes = dataFolder ? diskBytes(dataFolder) : memoryBytes();
  bytes.tidyUp(new Set((findOlder.all(Infinity) as StoredFile[]).map(({ diskName }) => diskName)));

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
    /**
     * Takes out of reach what an upload has left that was reported as failed: files that none of these stored texts
     * names, by its path or in an address. One of the last day may still be waiting for its record.
     */
    setUnnamedAside(...sources: Iterable<string>[]) {
      const files = (findOlder.all(Date.now() - DAY) as StoredFile[]).filter(
        ({ path }) => !BOUNDS.test(path),
      );
      const byName = new Map(
        files.flatMap((file) => [file.path, encodeURIComponent(file.path)].map((name) => [name, file])),
      );
      const unnamed = new Set(files);
      for (const texts of unnamed.size > 0 ? sources : []) {
        for (const text of texts) for (const part of text.split(BOUNDS)) unnamed.delete(byName.get(part)!);
      }
      for (const { path } of unnamed) remove.run(path);
      bytes.setAside(Array.from(unnamed, ({ diskName }) => diskName));
    },
  };
}

interface Bytes {
  read(name: string): Promise<Buffer>;
  write(name: string, content: Buffer): Promise<void>;
  remove(name: string): Promise<void>;
  setAside(names: string[]): void;
  /** Clears away what was left half written, and keeps just these files within reach. */
  tidyUp(names: Set<string>): void;
}

/** Until all of it is on the disk a file is called so. */
const UNFINISHED = '.new';

/**
 * A file that the database doesn't know is never deleted: somebody may have put an older copy of the database in place.
 * It lies aside until a database that knows it is back.
 */
function diskBytes(dataFolder: string): Bytes {
  const folder = join(dataFolder, 'files');
  const aside = join(dataFolder, 'files-set-aside');
  mkdirSync(folder, { recursive: true, mode: 0o700 });

  function setAside(names: string[]) {
    if (names.length === 0) return;
    mkdirSync(aside, { recursive: true, mode: 0o700 });
    for (const name of names) renameSync(join(folder, name), join(aside, name));
    console.warn(`Files that no record names: ${names.length}. They were moved to ${aside}.`);
  }

  return {
    read: (name) => readFile(join(folder, name)),
    async write(name, content) {
      const path = join(folder, name);
      const file = await open(`${path}${UNFINISHED}`, 'wx', 0o600);
      try {
        await file.writeFile(content);
        await file.sync();
      } finally {
        await file.close();
      }
      await rename(`${path}${UNFINISHED}`, path);
    },
    async remove(name) {
      await rm(join(folder, name), { force: true });
      await rm(join(folder, `${name}${UNFINISHED}`), { force: true });
    },
    setAside,
    tidyUp(names) {
      for (const name of existsSync(aside) ? readdirSync(aside) : []) {
        if (names.has(name)) renameSync(join(aside, name), join(folder, name));
      }
      const unknown = readdirSync(folder).filter((name) => !names.has(name));
      const isUnfinished = (name: string) => name.endsWith(UNFINISHED);
      for (const name of unknown.filter(isUnfinished)) rmSync(join(folder, name));
      setAside(unknown.filter((name) => !isUnfinished(name)));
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
    setAside(names) {
      for (const name of names) contents.delete(name);
    },
    tidyUp: () => {},
  };
}
