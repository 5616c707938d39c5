import { saveContactDetails } from '@/session/company/contactDetails';
import { getUserProfile } from '@/session/profiles';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, COMPANY, type Person, signInAs } from '@/tests/people';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
beforeEach(() => addPeople(backend));
afterAll(() => backend.close());

async function save(person: Person, typed: object) {
  await signInAs(person);
  const details = { companyName: '', fullName: '', phoneNumber: '', ...typed };
  await saveContactDetails({ uid: person, email: null }, await getUserProfile(person), details);
}

test('a member whose profile names no company saves his number, and the company keeps its name', async () => {
  await backend.records.commit([{ update: 'users/member', data: { companyName: null } }]);
  await save('member', { fullName: 'Mo', phoneNumber: ' 0801 ' });
  expect(backend.read('users/member')).toMatchObject({ fullName: 'Mo', phoneNumber: '0801', phone: '0801' });
  expect(backend.read(`companies/${COMPANY}`)).toMatchObject({
    name: 'Acme',
    primaryContactName: 'Mo',
    primaryContactPhone: '0801',
    notificationRecipients: [],
  });
});

test('a company name alone names the member too, and the company keeps his former name as its contact', async () => {
  await save('restricted', { companyName: ' Acme Foods ' });
  expect(backend.read('users/restricted')).toMatchObject({ fullName: 'Acme Foods', phone: null });
  expect(backend.read(`companies/${COMPANY}`)).toMatchObject({
    name: 'Acme Foods',
    primaryContactName: 'restricted',
  });
});

test.each<Person>(['removed', 'inactive'])('a member who is %s saves his profile alone', async (person) => {
  const company = backend.read(`companies/${COMPANY}`);
  await save(person, { companyName: 'Mine now' });
  expect(backend.read(`users/${person}`)).toMatchObject({ companyName: 'Mine now' });
  expect(backend.read(`companies/${COMPANY}`)).toEqual(company);
});
