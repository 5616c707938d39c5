import { waitFor } from '@testing-library/react-native';
import { collectionGroup, deleteDoc, doc } from 'firebase/firestore';
import { db } from '@/records/connection/backend';
import { subscribeQuery } from '@/records/liveSubscriptions';
import { readRecordsWithPaths } from '@/records/reads';
import { anybody } from '@/tests/anybody';
import { startTestBackend, type TestBackend } from '@/tests/backend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend({ recordRules: { 'projects/{projectId}/notes/{id}': anybody } });
  await backend.put({ 'projects/a/notes/first': { path: 'its own' }, 'projects/b/notes/first': {} });
});
afterAll(() => backend.close());

test('a collection group is read with its paths, and signals a deletion', async () => {
  const notes = collectionGroup(db, 'notes');
  expect(await readRecordsWithPaths(notes)).toEqual([
    { path: 'projects/a/notes/first', parentId: 'a', row: { id: 'first', path: 'its own' } },
    { path: 'projects/b/notes/first', parentId: 'b', row: { id: 'first' } },
  ]);

  const [everyAnswer, changes] = [jest.fn(), jest.fn()];
  const stops = [
    subscribeQuery(notes, everyAnswer),
    subscribeQuery(notes, changes, undefined, { skipInitial: true }),
  ];
  await waitFor(() => expect(everyAnswer).toHaveBeenCalledTimes(1));
  await deleteDoc(doc(db, 'projects/a/notes/first'));
  await waitFor(() => expect(everyAnswer).toHaveBeenCalledTimes(2));
  await waitFor(() => expect(changes).toHaveBeenCalledTimes(1));
  for (const stop of stops) stop();
});
