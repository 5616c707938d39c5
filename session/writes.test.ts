import { doc } from 'firebase/firestore';
import { db } from '@/session/backend';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, signInAs } from '@/tests/people';
import { commitWrites, createRecord } from './writes';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
  await addPeople(backend);
  await signInAs('admin');
});
afterAll(() => backend.close());

test('without network a write and a change fail in words for people', async () => {
  await backend.put({ 'projects/p1': { title: 'Audit' } });
  backend.fail('get', /^projects/, 'UNAVAILABLE');
  backend.fail('write', /^projects/, 'UNAVAILABLE');
  const project = doc(db, 'projects', 'p1');
  const tries = [
    commitWrites((transaction) => transaction.update(project, { title: 'Survey' })),
    createRecord('projects/p2', { title: 'Survey' }),
  ];
  const sentence = 'No internet connection. Check your network and try again.';
  await Promise.all(tries.map((attempt) => expect(attempt).rejects.toThrow(sentence)));
});
