import { auth } from '@/records/connection/backend';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, COMPANY, signInAs } from '@/tests/people';

// What somebody sends who would keep everybody else waiting. Whoever has just signed up is a member of full access.

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
  await addPeople(backend);
  await signInAs('founder');
});
afterAll(() => backend.close());

const DOCUMENTS = 'projects/tavrel-local/databases/(default)/documents';
const name = `${DOCUMENTS}/companies/${COMPANY}`;
const fieldPath = 'notificationRecipients';

const times = <Item>(length: number, make: (place: number) => Item) =>
  Array.from({ length }, (_, place) => make(place));
const recipient = (email: string) => ({ mapValue: { fields: { email: { stringValue: email } } } });
const list = (length: number, mark: string) => ({
  arrayValue: { values: times(length, (place) => recipient(`${mark}${place}@example.com`)) },
});
const add = (place: number) => ({
  fieldPath,
  appendMissingElements: { values: [recipient(`${place}@example.com`)] },
});
const write = (fields: object, updateTransforms: object[] = []) => ({
  update: { name, fields },
  updateMask: { fieldPaths: Object.keys(fields) },
  updateTransforms,
});
const commit = (...writes: object[]) => [`v1/${DOCUMENTS}:commit`, { writes }] as const;
const call = (called: string, data: object) => [`tavrel-local/us-central1/${called}`, { data }] as const;

test.each<[what: string, request: readonly [address: string, body: object], status: number]>([
  ['a list of thousands', commit(write({ [fieldPath]: list(4000, 'a') })), 200],
  ['another in its place', commit(write({ [fieldPath]: list(4000, 'b') })), 200],
  ['a list without end', commit(write({ [fieldPath]: list(9000, 'c') })), 403],
  ['thousands of changes of one list', commit(write({}, times(4000, add))), 400],
  ['thousands of writes of one record', commit(...times(4000, (place) => write({}, [add(place)]))), 400],
  [
    'thousands of records at once',
    [`v1/${DOCUMENTS}:batchGet`, { documents: times(50_000, () => name) }],
    400,
  ],
  [
    'thousands of conditions',
    call('clientGetBusinessRecords', {
      collectionName: 'company_members',
      companyId: COMPANY,
      having: Object.fromEntries(times(5000, (place) => [`f${place}`, ''])),
    }),
    400,
  ],
  ['a call of megabytes', call('clientGetBusinessRecords', { having: 'x'.repeat(5_000_000) }), 413],
])('%s is answered at once', async (_, [address, body], status) => {
  const authorization = `Bearer ${await auth.currentUser!.getIdToken()}`;
  const request = { method: 'POST', headers: { authorization }, body: JSON.stringify(body) };
  // The processor's time, because a busy machine stretches all others.
  const begin = process.cpuUsage();
  const answer = await fetch(`http://127.0.0.1:${backend.port}/${address}`, request);
  const { user, system } = process.cpuUsage(begin);
  expect(answer.status).toBe(status);
  expect((user + system) / 1e6).toBeLessThan(2);
});
