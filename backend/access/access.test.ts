import {
  addDoc,
  collection,
  collectionGroup,
  deleteDoc,
  doc,
  query,
  serverTimestamp,
  setDoc,
  updateDoc,
  where,
  writeBatch,
} from 'firebase/firestore';
import { deleteObject, getDownloadURL, ref, uploadBytes } from 'firebase/storage';
import { db, storage } from '@/records/connection/backend';
import { readRecord, readRecords } from '@/records/reads';
import { drawId } from '@/records/writes';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, COMPANY, type Person, signInAs, whoCan } from '@/tests/people';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.close());

const company = `companies/${COMPANY}`;
const recipients = `${company}/notificationRecipients`;
const commercial = { visibilityTier: 'full_access', categories: ['commercial'] };
const general = { visibilityTier: 'restricted_access', categories: ['general'] };
const profile = { role: 'client', membershipStatus: 'active', clientAccessTier: 'full_access' };

async function restore() {
  await addPeople(backend);
  await backend.records.commit([{ delete: 'users/newcomer' }]);
  await backend.put({
    [company]: { name: 'Acme', notificationRecipients: [{ email: 'old@example.com', ...commercial }] },
    [`${recipients}/member`]: { userId: 'member', email: 'member@example.com', ...commercial },
    [`${recipients}/restricted`]: { userId: 'restricted', email: 'restricted@example.com', ...general },
    'company_member_invites/TAV-1': {
      companyId: COMPANY,
      status: 'pending',
      clientAccessTier: 'full_access',
    },
    'app_audit_events/e1': { actorUid: 'staff' },
  });
}

const admins: Person[] = ['admin'];
const fullMembers: Person[] = ['founder', 'member'];
const members: Person[] = [...fullMembers, 'restricted', 'inactive', 'removed'];
const signedIn: Person[] = ['admin', 'guestAdmin', 'staff', ...members, 'outsider', 'newcomer'];

const change = (path: string, fields: object) => updateDoc(doc(db, path), fields);
const add = (path: string, fields: object) => addDoc(collection(db, path), fields);
const ofCompany = (path: string) => query(collection(db, path), where('companyId', '==', COMPANY));

async function storePhoto(uid: string, ending = 'png', contentType = 'image/png') {
  const file = ref(storage, `profile-pictures/${uid}/${drawId()}-me.${ending}`);
  await uploadBytes(file, new Blob(['a']), { contentType });
  await getDownloadURL(file);
  return file;
}

test.each<[what: string, action: (uid: string) => Promise<unknown>, who: Person[]]>([
  ['read their own profile, be it missing', (uid) => readRecord(`users/${uid}`), signedIn],
  ["read a member's profile", () => readRecord('users/member'), [...admins, 'member']],
  ["list a company's members", () => readRecords(ofCompany('users')), admins],
  [
    'change their own phone number',
    (uid) => change(`users/${uid}`, { phone: '1' }),
    signedIn.filter((person) => person !== 'newcomer'),
  ],
  ['move to another company', (uid) => change(`users/${uid}`, { companyId: 'acme' }), []],
  [
    'make themselves an administrator',
    (uid) => change(`users/${uid}`, { role: 'admin' }),
    ['admin', 'guestAdmin'],
  ],
  [
    'say that they have full access',
    (uid) => change(`users/${uid}`, { clientAccessTier: 'full_access' }),
    [...fullMembers, 'inactive', 'removed', 'outsider'],
  ],
  ['switch a member off', () => change('users/member', { isActive: false }), admins],
  ['switch a colleague off', () => change('users/staff', { isActive: false }), []],
  [
    'found a company',
    (uid) => setDoc(doc(db, 'users', uid), { ...profile, email: `${uid}@example.com`, companyId: uid }),
    ['newcomer'],
  ],
  [
    'join a company without an invite',
    (uid) => setDoc(doc(db, 'users', uid), { ...profile, email: `${uid}@example.com`, companyId: COMPANY }),
    [],
  ],
  [
    'begin as an administrator',
    (uid) =>
      setDoc(doc(db, 'users', uid), {
        ...profile,
        email: `${uid}@example.com`,
        companyId: uid,
        role: 'admin',
      }),
    [],
  ],
  ["list everybody's access", () => readRecords(collection(db, 'admin_access')), []],
  ['read their access record', (uid) => readRecord(`admin_access/${uid}`), signedIn],
  [
    'grant themselves permissions',
    (uid) => setDoc(doc(db, 'admin_access', uid), { tier: 'super_admin' }),
    [],
  ],

  ['read the company', () => readRecord(company), [...admins, 'staff', ...members]],
  ['rename the company', () => change(company, { name: 'New' }), [...admins, ...fullMembers, 'restricted']],
  [
    'say that it has just changed',
    () => change(company, { updatedAt: serverTimestamp() }),
    [...admins, ...fullMembers, 'restricted'],
  ],
  [
    'read the recipients of all companies',
    () => readRecords(collectionGroup(db, 'notificationRecipients')),
    [],
  ],
  [
    'read its recipients',
    () => readRecords(collection(db, recipients)),
    [...admins, 'staff', ...fullMembers, 'restricted'],
  ],
  ['store a photo of their own', (uid) => storePhoto(uid), signedIn.filter((who) => who !== 'newcomer')],
  ["store a member's photo", () => storePhoto('member'), ['member']],
  ['store a document as their photo', (uid) => storePhoto(uid, 'pdf', 'application/pdf'), []],
  ['delete their photo', async (uid) => deleteObject(await storePhoto(uid)), []],
  [
    'empty its older list of recipients',
    () => change(company, { notificationRecipients: [] }),
    [...admins, ...fullMembers],
  ],
  [
    'add a recipient',
    () => add(recipients, { email: 'a@example.com', ...general }),
    [...admins, ...fullMembers],
  ],
  [
    "switch off a restricted member's e-mails",
    () => change(`${recipients}/restricted`, { isActive: false }),
    [...admins, ...fullMembers, 'restricted'],
  ],
  [
    'give a restricted member commercial e-mails',
    () => change(`${recipients}/restricted`, commercial),
    [...admins, ...fullMembers],
  ],
  [
    "have a colleague's e-mails sent to themselves",
    (uid) => add(recipients, { userId: 'founder', email: `${uid}@example.com`, ...general }),
    [...admins, ...fullMembers],
  ],
  ['remove a recipient', () => deleteDoc(doc(db, recipients, 'member')), [...admins, ...fullMembers]],

  ['read an invite by its code', () => readRecord('company_member_invites/TAV-1'), [...signedIn, 'nobody']],
  ["list a company's invites", () => readRecords(ofCompany('company_member_invites')), admins],
  [
    'use up an invite without joining',
    (uid) => change('company_member_invites/TAV-1', { status: 'accepted', acceptedByUid: uid }),
    admins,
  ],

  [
    'write down what they did',
    (uid) => add('app_audit_events', { actorUid: uid }),
    signedIn.filter((person) => person !== 'newcomer'),
  ],
  ['write down a novel', (uid) => add('app_audit_events', { actorUid: uid, summary: 'x'.repeat(5000) }), []],
  ['write down what no event has', (uid) => add('app_audit_events', { actorUid: uid, ballast: 'x' }), []],
  ['write down what somebody else did', () => add('app_audit_events', { actorUid: 'boss' }), []],
  [
    "write something down under an administrator's address",
    (uid) => add('app_audit_events', { actorUid: uid, actorEmail: 'admin@example.com' }),
    ['admin'],
  ],
  [
    'write something down as an administrator',
    (uid) => add('app_audit_events', { actorUid: uid, actorRole: 'admin' }),
    ['admin', 'guestAdmin'],
  ],
  [
    'write down what they did long ago',
    (uid) => add('app_audit_events', { actorUid: uid, createdAt: new Date(2020, 1, 1) }),
    [],
  ],
  [
    'write down what they will do',
    (uid) => add('app_audit_events', { actorUid: uid, createdAt: new Date(2999, 1, 1) }),
    [],
  ],
  ['read the audit trail', () => readRecords(collection(db, 'app_audit_events')), ['admin']],
  ['change the audit trail', () => change('app_audit_events/e1', { actorUid: 'x' }), []],
  ['clear the audit trail', () => deleteDoc(doc(db, 'app_audit_events', 'e1')), []],
])('who may %s', async (_, action, who) => {
  expect(await whoCan(action, restore)).toEqual(who);
});

test.each<[what: string, profile: object, allowed: boolean]>([
  ['what the invite gives', {}, true],
  ['more access', { clientAccessTier: 'full_access' }, false],
  ['the first place in the company', { isPrimaryCompanyUser: true }, false],
  ['another company', { companyId: 'outsider' }, false],
])('a newcomer takes %s', async (_, claimed, allowed) => {
  await restore();
  await backend.put({
    'company_member_invites/TAV-2': {
      companyId: COMPANY,
      emailLower: 'newcomer@example.com',
      status: 'pending',
      clientAccessTier: 'restricted_access',
    },
  });
  await signInAs('newcomer');
  const batch = writeBatch(db);
  batch.set(doc(db, 'users', 'newcomer'), {
    ...profile,
    email: 'newcomer@example.com',
    companyId: COMPANY,
    clientAccessTier: 'restricted_access',
    isPrimaryCompanyUser: false,
    companyInviteCode: 'TAV-2',
    ...claimed,
  });
  batch.update(doc(db, 'company_member_invites', 'TAV-2'), {
    status: 'accepted',
    acceptedByUid: 'newcomer',
    acceptedByEmail: 'newcomer@example.com',
  });
  const isStored = await batch.commit().then(
    () => true,
    () => false,
  );
  expect(isStored).toBe(allowed);
});

test.each<[who: Person, path: string, contentType: string, code: string | null]>([
  ['member', 'member/thread/1-a.pdf', 'application/pdf', null],
  ['member', 'staff/thread/1-a.pdf', 'application/pdf', 'storage/unauthorized'],
  ['removed', 'removed/thread/1-a.pdf', 'application/pdf', 'storage/unauthorized'],
  ['newcomer', 'newcomer/thread/1-a.pdf', 'application/pdf', 'storage/unauthorized'],
  ['guestAdmin', 'guestAdmin/thread/1-a.pdf', 'application/pdf', null],
  ['admin', 'admin/concern-acme/1-a.pdf', 'application/pdf', null],
  ['staff', 'admin/concern-acme/1-a.pdf', 'application/pdf', 'storage/unauthorized'],
  ['member', 'member/thread/1-a.html', 'text/html', 'storage/unauthorized'],
  ['member', 'member/thread/1-a.pdf\0', 'application/pdf', 'storage/unauthorized'],
  ['nobody', 'member/thread/1-a.pdf', 'application/pdf', 'storage/unauthenticated'],
])('%s attaches %s as %s', async (who, path, contentType, code) => {
  await restore();
  await signInAs(who);
  const file = ref(storage, `collaboration-attachments/${path}`);
  const outcome = await uploadBytes(file, new Blob(['a']), { contentType })
    .then(() => getDownloadURL(file))
    .then(
      () => null,
      (error: { code: string }) => error.code,
    );
  expect(outcome).toBe(code);
});

test("the server's time is still taken for it after the machine's clock was set back", async () => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
  await restore();
  clock.mockRestore();
  await signInAs('staff');
  await setDoc(doc(db, 'app_audit_events/e2'), { actorUid: 'staff', createdAt: serverTimestamp() });
  expect(backend.read('app_audit_events/e2')).toMatchObject({ actorUid: 'staff' });
});

describe('the log names what is refused, once and without any value', () => {
  const paint = { title: 'S3CRET', budget: 'S3CRET' };
  const photo = ref(storage, 'profile-pictures/staff/me.png');
  const cases: [string, () => Promise<unknown>, string][] = [
    ['a record', () => readRecord('users/founder'), 'get users/founder'],
    [
      'a query',
      () => readRecords(query(collection(db, 'projects'), where('companyId', '==', 'S3CRET'))),
      'list projects (companyId)',
    ],
    [
      'a change',
      () => updateDoc(doc(db, company), { name: 'Acme', status: 'S3CRET', 'plan.price': 'S3CRET' }),
      `update ${company} (plan, status)`,
    ],
    [
      'a batch, by the first record that is refused',
      () =>
        writeBatch(db)
          .set(doc(db, 'app_audit_events/e9'), { actorUid: 'outsider' })
          .set(doc(db, 'projects/p1'), paint)
          .set(doc(db, 'projects/p2'), paint)
          .commit(),
      'create projects/p1 (title, budget)',
    ],
    ['a change of what is not there', () => updateDoc(doc(db, 'projects/p9'), paint), 'get projects/p9'],
    [
      'the code of an invite',
      () => updateDoc(doc(db, 'company_member_invites/TAV-1'), { companyId: 'outsider' }),
      'update company_member_invites/{code} (companyId)',
    ],
    ['a line break', () => updateDoc(doc(db, company), { 'a\nb': 1 }), `update ${company} (a?b)`],
    ['a file', () => uploadBytes(photo, new Blob(['a'])), 'upload profile-pictures/staff/me.png'],
  ];
  test.each(cases)('%s', async (_, action, line) => {
    await restore();
    await signInAs('outsider');
    backend.denials.length = 0;
    await expect(action()).rejects.toMatchObject({ code: expect.stringMatching(/denied|unauthorized/) });
    expect(backend.denials).toEqual([`Refused to outsider: ${line}`]);
  });
});
