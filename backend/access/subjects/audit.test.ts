import { addDoc, collection, deleteDoc, doc, serverTimestamp, updateDoc } from 'firebase/firestore';
import { db } from '@/records/connection/backend';
import { readRecords } from '@/records/reads';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, COMPANY, type Person, signInAs, whoCan } from '@/tests/people';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});

async function restore() {
  await addPeople(backend);
  await backend.put({ 'app_audit_events/e1': { actorUid: 'staff' } });
}

const withProfile: Person[] = [
  'admin',
  'guestAdmin',
  'staff',
  'founder',
  'member',
  'restricted',
  'inactive',
  'removed',
  'outsider',
];

const add = (path: string, fields: object) => addDoc(collection(db, path), fields);

test.each<[what: string, action: (uid: string) => Promise<unknown>, who: Person[]]>([
  ['write down what they did', (uid) => add('app_audit_events', { actorUid: uid }), withProfile],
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
  ['change the audit trail', () => updateDoc(doc(db, 'app_audit_events/e1'), { actorUid: 'x' }), []],
  ['clear the audit trail', () => deleteDoc(doc(db, 'app_audit_events', 'e1')), []],
])('who may %s', async (_, action, who) => {
  expect(await whoCan(action, restore)).toEqual(who);
});

test.each([
  { actorName: 'Fay Founder' },
  { actorEmail: 'founder@example.com' },
  { companyId: COMPANY },
  { companyName: 'Acme' },
  { clientId: 'founder' },
  { clientName: 'Fay Founder' },
])('nobody signs an event with %j of somebody else', async (forgery) => {
  await restore();
  await backend.put({ 'users/founder': { ...backend.read('users/founder'), fullName: 'Fay Founder' } });
  await signInAs('outsider');
  const event = {
    actorUid: 'outsider',
    actorRole: 'client',
    actorName: 'outsider',
    actorEmail: 'outsider@example.com',
    companyId: 'outsider',
    companyName: 'Other',
    clientId: 'outsider',
    clientName: 'outsider',
    actionType: 'account_login',
    actionLabel: 'Quotation approved',
    createdAt: serverTimestamp(),
  };
  await add('app_audit_events', event);
  await expect(add('app_audit_events', { ...event, ...forgery })).rejects.toMatchObject({
    code: 'permission-denied',
  });
});
