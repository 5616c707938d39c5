import {
  addDoc,
  arrayUnion,
  collection,
  deleteDoc,
  doc,
  limit,
  orderBy,
  query,
  serverTimestamp,
  updateDoc,
  where,
} from 'firebase/firestore';
import { deleteObject, getDownloadURL, ref, uploadBytes } from 'firebase/storage';
import { db, storage } from '@/records/connection/backend';
import { readRecord, readRecords } from '@/records/reads';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, COMPANY, type Person, whoCan } from '@/tests/people';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});

const own = { companyId: COMPANY, clientId: 'founder', projectId: 'p1', jobId: 'j1' };
const evidence = 'task-completion-evidence';
const step = {
  type: 'staff_submission',
  reportUrl: `https://files.test/o/${evidence}%2fassigned%2f1-first.pdf?alt=media`,
};
const started = { type: 'staff_started', actorRole: 'staff', actorId: 'staff', createdAt: new Date() };
const START = { executionStatus: 'in_progress', status: 'in_progress' };
const SUBMISSION = {
  ...START,
  executionStatus: 'submitted_for_review',
  completionApprovalStatus: 'pending',
  staffCompletionEvidenceVisibility: 'internal_only',
};
const submitted = {
  id: 's1',
  type: 'staff_submission',
  actorRole: 'staff',
  actorId: 'staff',
  notes: 'Done.',
};
const corrected = { ...submitted, id: 's2', notes: 'Not done.' };
const CORRECTION = {
  staffCompletionNotes: 'Not done.',
  staffCompletionSubmittedAt: serverTimestamp(),
  executionHistory: [corrected],
};

async function restore() {
  await addPeople(backend);
  await backend.put({
    'staff_teams/field': { staffIds: ['staff'] },
    'staff_teams/office': { staffIds: ['somebody'] },
    'projects/p1': own,
    'projects/p1/jobs/j1': { projectId: 'p1', title: 'Sampling' },
    'project_schedules/assigned': {
      ...own,
      assignedStaffIds: ['staff'],
      staffCompletionReportStoragePath: `${evidence}/assigned/2-last.pdf`,
      executionHistory: [step],
    },
    'project_schedules/ofTeam': { ...own, assignedTeamId: 'field' },
    'project_schedules/ofOther': { ...own, assignedStaffId: 'somebody' },
    'project_schedules/inReview': {
      ...own,
      ...SUBMISSION,
      assignedStaffId: 'staff',
      executionHistory: [submitted],
    },
    'project_schedules/inReviewByOther': {
      ...own,
      ...SUBMISSION,
      assignedStaffIds: ['staff', 'somebody'],
      executionHistory: [submitted, { ...submitted, id: 's3', actorId: 'somebody' }],
    },
    'project_schedules/inCorrection': {
      ...own,
      executionStatus: 'approved_completed',
      changeOrderStatus: 'open',
    },
    'project_schedules/approved': {
      ...own,
      assignedStaffId: 'staff',
      completionApprovalStatus: 'approved',
      executionHistory: [submitted],
    },
    'project_schedules/sentBack': {
      ...own,
      assignedStaffId: 'staff',
      executionStatus: 'revision_requested',
      executionHistory: [submitted],
    },
  });
  for (const file of ['assigned/1-first.pdf', 'assigned/2-last.pdf', 'assigned/3-new.pdf', 'ofOther/1.pdf']) {
    // oxlint-disable-next-line no-await-in-loop -- one after the other
    await backend.storeFile(`${evidence}/${file}`, new Uint8Array([1]), 'application/pdf');
  }
}

const admins: Person[] = ['admin'];
const team: Person[] = [...admins, 'staff'];
const members: Person[] = ['founder', 'member', 'restricted', 'inactive', 'removed'];

const schedules = collection(db, 'project_schedules');
const find = (field: string, operator: '==' | 'array-contains', value: string) =>
  readRecords(query(schedules, where(field, operator, value)));
const fileOf = (path: string) => ref(storage, `${evidence}/${path}`);
const upload = (path: string, contentType = 'application/pdf') =>
  uploadBytes(fileOf(path), new Blob(['a']), { contentType });
const change = (task: string, fields: object) => updateDoc(doc(db, 'project_schedules', task), fields);

test.each<[what: string, action: (uid: string) => Promise<unknown>, who: Person[]]>([
  ['read an activity of others', () => readRecord('project_schedules/ofOther'), [...team, ...members]],
  ['list all activities', () => readRecords(schedules), admins],
  ["list a company's activities", () => find('companyId', '==', COMPANY), [...admins, ...members]],
  ['list activities of the first assignee', () => find('assignedStaffId', '==', 'staff'), team],
  ['list activities of an assignee', () => find('assignedStaffIds', 'array-contains', 'staff'), team],
  [
    "follow their team's latest activities",
    () =>
      readRecords(
        query(schedules, where('assignedTeamId', '==', 'field'), orderBy('updatedAt', 'desc'), limit(40)),
      ),
    team,
  ],
  ["list another team's activities", () => find('assignedTeamId', '==', 'office'), admins],
  ['plan an activity', () => addDoc(schedules, own), admins],
  ['delete an activity', () => deleteDoc(doc(db, 'project_schedules', 'ofTeam')), admins],

  [
    'start their activity',
    () => change('assigned', { ...START, executionHistory: arrayUnion(started) }),
    team,
  ],
  [
    'start an activity that names only a team',
    () => change('ofTeam', { ...START, startedBy: 'staff' }),
    team,
  ],
  [
    'start it after they were switched off',
    async () => {
      await backend.put({ 'users/staff': { role: 'staff', isActive: false } });
      await change('assigned', START);
    },
    admins,
  ],
  ['start an activity of others', () => change('ofOther', START), admins],
  ['start approved work again', () => change('approved', START), admins],
  ['start what waits for review', () => change('inReview', START), admins],
  ['submit their activity', () => change('assigned', SUBMISSION), team],
  ['submit approved work again', () => change('approved', SUBMISSION), admins],
  ['change what waits for review', () => change('inReview', { staffCompletionNotes: 'Other notes' }), admins],
  ['correct what they have submitted', () => change('inReview', CORRECTION), team],
  [
    'correct it behind the back of who reviews it',
    () => change('inReview', { staffCompletionNotes: 'Not done.', executionHistory: [corrected] }),
    admins,
  ],
  [
    'approve it on that occasion',
    () => change('inReview', { ...CORRECTION, completionApprovalStatus: 'approved' }),
    admins,
  ],
  [
    'date it back',
    () => change('inReview', { ...CORRECTION, executionHistory: [{ ...corrected, createdAt: new Date(0) }] }),
    admins,
  ],
  ['take it out of the history', () => change('inReview', { ...CORRECTION, executionHistory: [] }), admins],
  [
    'correct what a colleague has submitted since',
    () =>
      change('inReviewByOther', {
        ...CORRECTION,
        executionHistory: [submitted, { ...corrected, actorId: 'somebody' }],
      }),
    admins,
  ],
  ['correct what was approved', () => change('approved', CORRECTION), admins],
  ['correct what was sent back', () => change('sentBack', CORRECTION), admins],
  [
    'submit a correction',
    () => change('inCorrection', { ...SUBMISSION, correctionStatus: 'submitted_for_review' }),
    team,
  ],
  ['approve their activity', () => change('assigned', { completionApprovalStatus: 'Approved' }), admins],
  ['complete their activity', () => change('assigned', { executionStatus: 'approved_completed' }), admins],
  ['complete it by its older status', () => change('assigned', { status: 'done' }), admins],
  [
    'complete it behind an open status',
    () => change('assigned', { ...SUBMISSION, completedAt: new Date() }),
    admins,
  ],
  [
    'complete it while it is corrected',
    () =>
      change('assigned', {
        correctionStatus: 'open',
        completionApprovalStatus: 'approved',
      }),
    admins,
  ],
  ['close a correction', () => change('assigned', { correctionStatus: 'resolved' }), admins],
  ['note something on approved work', () => change('approved', { latestUpdate: 'Report filed' }), team],
  [
    'write down that an administrator approved it',
    () =>
      change('assigned', {
        executionHistory: arrayUnion({ ...started, type: 'admin_approval', actorRole: 'admin' }),
      }),
    admins,
  ],
  [
    'write down what a colleague did',
    () => change('assigned', { executionHistory: arrayUnion({ ...started, actorId: 'somebody' }) }),
    admins,
  ],
  [
    'date their step as they like',
    () =>
      change('assigned', { executionHistory: arrayUnion({ ...started, createdAt: new Date(2099, 1, 1) }) }),
    admins,
  ],
  [
    'submit it for a colleague',
    () => change('assigned', { ...SUBMISSION, staffCompletionSubmittedBy: 'somebody' }),
    admins,
  ],
  [
    'show it to the client before it is approved',
    () => change('assigned', { ...SUBMISSION, staffCompletionEvidenceVisibility: 'client_visible' }),
    admins,
  ],
  [
    'swap the evidence of approved work',
    () => change('approved', { staffCompletionReportUrl: 'https://files.test/other.pdf' }),
    admins,
  ],
  ['rewrite what happened', () => change('assigned', { executionHistory: [] }), admins],
  ['hand their activity on', () => change('assigned', { assignedStaffIds: ['somebody'] }), admins],

  ['store evidence for their activity', () => upload('assigned/4-site.png', 'image/png'), ['staff']],
  ['store a text for it', () => upload('assigned/4-notes.txt', 'text/plain'), []],
  ['store evidence for an activity of others', () => upload('ofOther/2.pdf'), []],
  ['replace what was submitted', () => upload('assigned/2-last.pdf'), []],
  ['see the evidence', () => getDownloadURL(fileOf('assigned/2-last.pdf')), team],
  ['see the evidence of others', () => getDownloadURL(fileOf('ofOther/1.pdf')), admins],
  ['take back evidence that was not submitted', () => deleteObject(fileOf('assigned/3-new.pdf')), ['staff']],
  ['take back the last that was', () => deleteObject(fileOf('assigned/2-last.pdf')), []],
  ['take back an earlier one', () => deleteObject(fileOf('assigned/1-first.pdf')), []],

  ['read the work phases of a project', () => readRecords(collection(db, 'projects/p1/jobs')), admins],
  ['read one of them', () => readRecord('projects/p1/jobs/j1'), admins],
  ['store their status', () => updateDoc(doc(db, 'projects/p1/jobs/j1'), { status: 'completed' }), admins],
])('who may %s', async (_, action, who) => {
  expect(await whoCan(action, restore)).toEqual(who);
});
