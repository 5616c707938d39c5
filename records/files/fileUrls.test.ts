import { toReachableUrl } from '@/records/files/fileUrls';
import { startTestBackend, type TestBackend } from '@/tests/backend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});

test('opens a local file whose URL was stored with another host and port', async () => {
  const address = await backend.storeFile('notes/a b.txt', Buffer.from('kept'), 'text/plain');
  const elsewhere = address.replace(`localhost:${backend.port}`, '192.0.2.7:8150');
  expect(elsewhere).not.toBe(address);
  expect(await (await fetch(toReachableUrl(elsewhere))).text()).toBe('kept');
});

test('leaves other URLs unchanged, and in a hosted build all URLs', () => {
  const other = 'https://files.test/v0/b/other/o/a.pdf?alt=media';
  expect(toReachableUrl(other)).toBe(other);

  process.env.EXPO_PUBLIC_FIREBASE_PROJECT_ID = 'hosted';
  jest.isolateModules(() => {
    const hosted = jest.requireActual<typeof import('@/records/files/fileUrls')>('@/records/files/fileUrls');
    const local = 'http://localhost:1/v0/b/tavrel-local/o/a.pdf';
    expect(hosted.toReachableUrl(local)).toBe(local);
  });
  delete process.env.EXPO_PUBLIC_FIREBASE_PROJECT_ID;
});
