import { act, renderHook, waitFor } from '@testing-library/react-native';
import { collection, disableNetwork, enableNetwork } from 'firebase/firestore';
import { db } from '@/records/connection/backend';
import { clearLoadedData } from '@/records/queryClient';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, signInWith } from '@/tests/people';
import { useLiveRecords } from '@/ui/loading/useLiveRecords';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
  await addPeople(backend);
  await signInWith(backend, 'accounts_view');
});
afterEach(() => act(async () => clearLoadedData()));

function openLists() {
  const queries = () => ({
    companies: collection(db, 'companies'),
    deletions: collection(db, 'account_deletion_requests'),
  });
  return renderHook(() =>
    useLiveRecords(['live'], queries, ({ deletions }) => deletions.map(({ id }) => id)),
  );
}

test('a live list has no data while one of its queries fails, and recovers after a reload', async () => {
  const restore = backend.fail('list', /^account_deletion_requests/);
  const { result } = openLists();
  await waitFor(() => expect(result.current.error && result.current.liveError).toBeTruthy());
  expect(result.current.data).toBeUndefined();

  restore();
  await act(() => result.current.reload());
  await backend.put({ 'account_deletion_requests/a': {} });
  await waitFor(() => expect(result.current).toMatchObject({ data: ['a'], error: null, liveError: null }));
});

test('a live list keeps its last data while offline, with an error until the connection is back', async () => {
  await backend.put({ 'account_deletion_requests/a': {} });
  const { result } = openLists();
  await waitFor(() => expect(result.current.data).toEqual(['a']));

  await act(() => disableNetwork(db));
  await waitFor(() => expect(result.current.error).not.toBeNull());
  expect(result.current.data).toEqual(['a']);
  await act(() => enableNetwork(db));
  await waitFor(() => expect(result.current.error).toBeNull());
});
