import { cpSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { writeDemo } from '@/backend/demo/demo';
import { createFileStore } from '@/backend/files/store';
import { start } from '@/backend/server';
import { openDatabase } from '@/backend/sqlite';

const DAY = 24 * 60 * 60_000;

let folder: string;
let warn: jest.SpyInstance;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'files-'));
  warn = jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => {
  jest.restoreAllMocks();
  rmSync(folder, { recursive: true });
});

const startHere = () => start({ dataFolder: folder, accounts: { passwordCost: 2 ** 10 } });
const read = async (address: string, port: number) => {
  const answer = await fetch(address.replace(/:\d+\//, `:${port}/`));
  return answer.ok ? answer.text() : answer.status;
};

test('an upload that fails leaves nothing on the disk, and the earlier file in its place', async () => {
  const { database, close } = openDatabase(null);
  const files = createFileStore(database, folder);
  const first = await files.save('notes/a', Buffer.from('first'), 'text/plain', {});

  database.exec(
    "CREATE TRIGGER noRoom BEFORE INSERT ON files BEGIN SELECT RAISE(ABORT, 'disk is full'); END",
  );
  await expect(files.save('notes/a', Buffer.from('second'), 'text/plain', {})).rejects.toMatchObject({
    message: 'disk is full',
  });
  expect(readdirSync(join(folder, 'files'))).toEqual([first.diskName]);
  close();
});

test('an older copy of the database costs no file: the newer one finds them all again', async () => {
  const first = await startHere();
  const early = await first.storeFile('letters/early.txt', Buffer.from('early'), 'text/plain');
  await first.close();
  const [older, newer] = [`${folder}-older.db`, `${folder}-newer.db`];
  cpSync(join(folder, 'backend.db'), older);

  const second = await startHere();
  const late = await second.storeFile('letters/late.txt', Buffer.from('late'), 'text/plain');
  await second.close();
  cpSync(join(folder, 'backend.db'), newer);
  // What an upload had written when the machine died.
  writeFileSync(join(folder, 'files', 'half.new'), 'ha');

  cpSync(older, join(folder, 'backend.db'));
  const third = await startHere();
  expect([await read(early, third.port), await read(late, third.port)]).toEqual(['early', 403]);
  expect(warn).toHaveBeenCalledWith(expect.stringContaining(join(folder, 'files-set-aside')));
  await third.close();

  cpSync(newer, join(folder, 'backend.db'));
  const fourth = await startHere();
  expect([await read(early, fourth.port), await read(late, fourth.port)]).toEqual(['early', 'late']);
  expect(readdirSync(join(folder, 'files'))).toHaveLength(2);
  await fourth.close();
  for (const copy of [older, newer]) rmSync(copy);
});

test('a file that no record has named for a day is out of reach after the next start, and no other', async () => {
  const first = await startHere();
  await writeDemo(first, 'secret-12');
  const count = () => readdirSync(join(folder, 'files')).length;
  const ofDemo = count();
  const [byPath, byAddress, byNobody] = await Promise.all(
    ['path', 'address', 'nobody'].map((name) =>
      first.storeFile(`letters/by ${name}.txt`, Buffer.from(name), 'text/plain'),
    ),
  );
  await first.records.commit([
    { set: 'notes/a', data: { files: [{ storagePath: 'letters/by path.txt' }] } },
    { set: 'notes/b', data: { text: `Look at "${byAddress}".` } },
  ]);
  await first.close();

  const second = await startHere();
  expect(await read(byNobody!, second.port)).toBe('nobody');
  await second.close();

  const later = Date.now() + 2 * DAY;
  jest.spyOn(Date, 'now').mockImplementation(() => later);
  const third = await startHere();
  const addresses = [byPath!, byAddress!, byNobody!];
  expect(await Promise.all(addresses.map((address) => read(address, third.port)))).toEqual([
    'path',
    'address',
    403,
  ]);
  expect(count()).toBe(ofDemo + 2);
  await third.close();
});
