import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDatabase } from '@/backend/database';
import { createFileStore } from '@/backend/files/store';

test('an upload that fails leaves nothing on the disk, and the earlier file in its place', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'files-'));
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
  rmSync(folder, { recursive: true });
});
