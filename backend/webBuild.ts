import { readFile, stat } from 'node:fs/promises';
import { extname, join, resolve, sep } from 'node:path';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';

import { HttpError } from '@/backend/http';
import type { Service } from '@/backend/service';

const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain; charset=utf-8',
  '.woff2': 'font/woff2',
};
const COMPRESSED = new Set(['.css', '.html', '.js', '.json', '.map', '.svg', '.ttf']);
/** A name with a hash in it never gets another content. */
const HASHED = /[.-][0-9a-f]{20,}\.\w+$/;

const compress = promisify(gzip);

/** Serves an exported web build. Every address that isn't a file opens the app, which has one page for all of them. */
export function createWebBuildService(folder: string): Service {
  const root = resolve(folder);
  /** Compressed once, until the file changes. */
  const compressed = new Map<string, { changed: number; bytes: Buffer }>();

  async function find(path: string) {
    const file = resolve(join(root, path));
    if (!file.startsWith(root + sep)) return null;
    const facts = await stat(file).catch(() => null);
    return facts?.isFile() ? { file, changed: facts.mtimeMs } : null;
  }

  async function compressFile(file: string, changed: number) {
    const known = compressed.get(file);
    if (known?.changed === changed) return known.bytes;
    const bytes = await compress(await readFile(file));
    compressed.set(file, { changed, bytes });
    return bytes;
  }

  return {
    accepts: () => 0,
    async handle({ method, path, headers }) {
      if (method !== 'GET' && method !== 'HEAD')
        throw new HttpError(404, 'Nothing is served at this address.');
      const wanted = decodeURIComponent(path);
      const found = (await find(wanted)) ?? (extname(wanted) ? null : await find('index.html'));
      if (!found) throw new HttpError(404, 'There is no such file.');
      const type = extname(found.file);
      const isCompressed = COMPRESSED.has(type) && /\bgzip\b/.test(headers['accept-encoding'] ?? '');
      return {
        status: 200,
        headers: {
          'Content-Type': TYPES[type] ?? 'application/octet-stream',
          'Cache-Control': HASHED.test(found.file) ? 'public, max-age=31536000, immutable' : 'no-cache',
          Vary: 'Accept-Encoding, Origin',
          ...(isCompressed && { 'Content-Encoding': 'gzip' }),
        },
        body: isCompressed ? await compressFile(found.file, found.changed) : await readFile(found.file),
      };
    },
  };
}
