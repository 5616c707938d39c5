import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { uploadFile } from '@/session/files/uploads';
import { startTestBackend, type TestBackend } from '@/tests/backend';

const folder = mkdtempSync(join(tmpdir(), 'uploads-'));
let backend: TestBackend;
beforeAll(async () => {
  const fileRules = { 'notes/{name}': { upload: () => true, delete: () => true } };
  backend = await startTestBackend({ dataFolder: folder, fileRules });
});
afterAll(async () => {
  await backend.close();
  rmSync(folder, { recursive: true });
});

test('a file whose address cannot be had is not kept', async () => {
  const upload = uploadFile({
    folder: 'notes',
    name: 'a.txt',
    file: new Blob(['a']),
    policy: 'client_document',
  });
  await expect(upload).rejects.toMatchObject({ code: 'storage/unauthenticated' });
  expect(readdirSync(join(folder, 'files'))).toEqual([]);
});
