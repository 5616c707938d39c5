import { countOwnWrites } from '@/session/followedRecords';
import {
  createCompanyInvitation,
  createManagedAccount,
  getVisibleClientDirectory,
  updateManagedAccountRole,
} from '@/session/serverFunctions';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, COMPANY, signInWith } from '@/tests/people';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
  await addPeople(backend);
  await backend.put({ [`companies/${COMPANY}`]: { name: 'Acme' } });
  await signInWith(backend, 'accounts_view', 'accounts_manage');
});
afterAll(() => backend.close());

const email = 'Nia@example.com';
const account = { fullName: 'Nia', email, role: 'staff', accessTier: 'full_access' } as const;
const invitation = { displayName: 'Nia', email, companyId: COMPANY, accessTier: 'full_access' } as const;

test.each<[what: string, collection: string, press: (changed: object) => Promise<unknown>, refusal: string]>([
  [
    'account',
    'users',
    (changed) => createManagedAccount({ ...account, ...changed }),
    'An account with this email address already exists.',
  ],
  [
    'invitation',
    'company_member_invites',
    (changed) => createCompanyInvitation({ ...invitation, ...changed }),
    'A pending invite already exists for this email address.',
  ],
])('an %s that was made unheard is what the same press finds', async (_, collection, press, refusal) => {
  const count = () => backend.records.list(collection, { email: 'nia@example.com' }).length;
  const { fetch } = globalThis;
  jest.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
    await fetch(...request);
    throw new TypeError('Lost on purpose.');
  });
  await expect(press({})).rejects.toThrow('The server could not answer right now.');
  expect(count()).toBe(1);
  await expect(press({ displayName: 'Ann', fullName: 'Ann' })).rejects.toThrow(refusal);
  await press({});
  expect(count()).toBe(1);
  await expect(press({})).rejects.toThrow(refusal);
});

test('what a function has stored is an own write, after which other pages load again', async () => {
  const writes = countOwnWrites();
  await getVisibleClientDirectory();
  expect(countOwnWrites()).toBe(writes);
  await createManagedAccount({ ...account, email: 'Obi@example.com' });
  expect(countOwnWrites()).toBe(writes + 1);
  await updateManagedAccountRole({ targetUid: 'staff', role: 'client', accessTier: 'full_access' });
  expect(countOwnWrites()).toBe(writes + 2);
});
