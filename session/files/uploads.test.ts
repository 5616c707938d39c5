import { uploadFile } from '@/session/files/uploads';
import { startTestBackendOnDisk, type TestBackendOnDisk } from '@/tests/backend';

let backend: TestBackendOnDisk;
beforeAll(async () => {
  const fileRules = { 'notes/{name}': { upload: () => true, delete: () => true } };
  backend = await startTestBackendOnDisk({ fileRules });
});
afterAll(() => backend.close());

test('a file whose address cannot be had is not kept', async () => {
  const upload = uploadFile({
    folder: 'notes',
    name: 'a.txt',
    file: new Blob(['a']),
    policy: 'client_document',
  });
  await expect(upload).rejects.toMatchObject({ code: 'storage/unauthenticated' });
  expect(backend.countFiles()).toBe(0);
});
