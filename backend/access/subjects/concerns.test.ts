import { addDoc, arrayUnion, collection, doc, query, setDoc, updateDoc, where } from 'firebase/firestore';
import { db } from '@/records/connection/backend';
import { readRecord, readRecords } from '@/records/reads';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, COMPANY, type Person, whichPermissions, whoCan } from '@/tests/people';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});

const REPORTED = new Date(2026, 2, 2);
const said = { authorRole: 'admin', message: 'Please open the gate.' };

async function restore() {
  await addPeople(backend);
  await backend.put({
    'client_concerns/ofMember': {
      companyId: COMPANY,
      clientId: 'member',
      concernDirection: 'admin_to_client',
      status: 'open',
      adminResponse: said.message,
      responseHistory: [said],
    },
    'client_concerns/ofRemoved': {
      companyId: COMPANY,
      clientId: 'removed',
      concernDirection: 'admin_to_client',
    },
    'client_concerns/ofNobody': {
      companyId: COMPANY,
      clientId: 'deleted',
      concernDirection: 'admin_to_client',
    },
    'client_concerns/ofRestricted': {
      companyId: COMPANY,
      clientId: 'restricted',
      concernDirection: 'admin_to_client',
    },
    'client_concerns/resolved': {
      clientId: 'member',
      concernDirection: 'admin_to_client',
      status: ' Resolved',
    },
    'client_concerns/reported': { clientId: 'member', concernDirection: 'client_to_admin', status: 'open' },
    'client_concerns/unanswered': { ...describeReport('member'), createdAt: REPORTED, updatedAt: REPORTED },
    'client_concerns/raised': { createdByUid: 'guestAdmin', createdAt: REPORTED, updatedAt: REPORTED },
    'client_concerns/ofOther': { companyId: 'outsider', clientId: 'outsider' },
    'projects/ofOther': { companyId: 'outsider', clientId: 'outsider' },
    'projects/ofOther/jobs/j1': { title: 'Sampling' },
    'projects/old': { companyId: 'formerName', clientId: 'member' },
    'projects/oldest': { clientId: 'member' },
    'project_schedules/ofOther': { companyId: 'outsider', clientId: 'outsider' },
    'project_schedules/older': { clientId: 'member', companyId: COMPANY, projectId: 'old', jobId: 'gone' },
  });
}

const admins: Person[] = ['admin'];
const members: Person[] = ['founder', 'member', 'restricted', 'inactive', 'removed'];

const concerns = collection(db, 'client_concerns');
const describeReport = (uid: string) => ({
  companyId: COMPANY,
  clientId: uid,
  createdByUid: uid,
  createdByRole: 'client',
  updatedBy: uid,
  concernDirection: 'client_to_admin',
  requiresClientAction: false,
  status: 'open',
  subject: 'Missed Schedule',
  message: 'Nobody came.',
  adminResponse: '',
  clientResponse: '',
  responseHistory: [],
  dueDate: null,
});
const report = (uid: string, changes: object = {}) =>
  addDoc(concerns, { ...describeReport(uid), ...changes });
const reword = (uid: string, id: string) =>
  setDoc(doc(concerns, id), { ...describeReport(uid), message: 'Two came.' });
const reply = (createdAt = new Date()) => ({
  authorRole: 'client',
  status: 'acknowledged',
  message: 'It is open.',
  createdAt: createdAt.toISOString(),
});
const answer = (changes: object = {}, id = 'ofMember') =>
  updateDoc(doc(concerns, id), {
    status: 'acknowledged',
    clientResponse: 'It is open.',
    responseHistory: arrayUnion(reply()),
    ...changes,
  });

test.each<[what: string, action: (uid: string) => Promise<unknown>, who: Person[]]>([
  ['read a concern of the company', () => readRecord('client_concerns/ofMember'), [...admins, ...members]],
  [
    "list the company's concerns",
    () => readRecords(query(concerns, where('companyId', '==', COMPANY))),
    [...admins, ...members],
  ],
  ['list all concerns', () => readRecords(concerns), admins],
  ['report a problem for the company', (uid) => report(uid), [...admins, 'founder', 'member', 'restricted']],
  ['report one in the name of a colleague', () => report('nobodyElse'), admins],
  ['report one for another company', (uid) => report(uid, { companyId: 'elsewhere' }), admins],
  [
    'report one on older work, which has another company id',
    (uid) => report(uid, { companyId: 'formerName', projectId: 'old' }),
    [...admins, 'member'],
  ],
  [
    'report one on the oldest work, which only knows a colleague',
    (uid) => report(uid, { projectId: 'oldest' }),
    [...admins, 'founder', 'member', 'restricted'],
  ],
  [
    'report one on an activity whose work phase has been deleted',
    (uid) => report(uid, { projectId: 'old', jobId: 'gone', taskId: 'older' }),
    [...admins, 'member'],
  ],
  ["report one on another company's activity", (uid) => report(uid, { taskId: 'ofOther' }), admins],
  ["report one on another company's project", (uid) => report(uid, { projectId: ' ofOther ' }), admins],
  ['report one on a phase of it', (uid) => report(uid, { jobId: 'j1' }), admins],
  ['report one that stays on top', (uid) => report(uid, { createdAt: new Date(2099, 1, 1) }), admins],
  ['report one with an answer in it', (uid) => report(uid, { adminResponse: 'Granted.' }), admins],
  ['put their own report in other words', (uid) => reword(uid, 'unanswered'), admins],
  ['answer a concern', () => answer(), [...admins, 'member']],
  ['answer one to somebody who has left', () => answer({}, 'ofRemoved'), [...admins, 'founder', 'member']],
  ['answer one to a deleted account', () => answer({}, 'ofNobody'), [...admins, 'founder', 'member']],
  ['answer one to a restricted member', () => answer({}, 'ofRestricted'), [...admins, 'restricted']],
  ['answer a resolved one', () => answer({}, 'resolved'), admins],
  ['answer his own report', () => answer({}, 'reported'), admins],
  ['answer it under another name', () => answer({ updatedBy: 'founder' }), admins],
  [
    'have the last word for good',
    () => answer({ responseHistory: arrayUnion(reply(new Date(2099, 1, 1))) }),
    admins,
  ],
  ['resolve it', () => answer({ status: 'resolved' }), admins],
  ["change the administrator's words", () => answer({ adminResponse: 'Never mind.' }), admins],
  ['take them out of its history', () => answer({ responseHistory: [] }), admins],
  [
    "answer in an administrator's name",
    () => answer({ responseHistory: arrayUnion({ ...said, message: 'Never mind.' }) }),
    admins,
  ],
])('who may %s', async (_, action, who) => {
  expect(await whoCan(action, restore)).toEqual(who);
});

test('what an administrator has asked a client he puts in other words only if he may change every concern', async () => {
  const able = await whichPermissions(backend, () => reword('guestAdmin', 'raised'), restore);
  expect(able).toEqual(['concerns_manage']);
});
