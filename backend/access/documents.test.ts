import { addDoc, collection, deleteDoc, doc, query, updateDoc, where } from 'firebase/firestore';
import { deleteObject, getDownloadURL, ref, uploadBytes } from 'firebase/storage';
import { db, storage } from '@/records/connection/backend';
import { readRecord, readRecords } from '@/records/reads';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, COMPANY, type Person, whoCan } from '@/tests/people';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.close());

const own = { companyId: COMPANY, clientId: 'founder' };
const attachments = 'request-attachments/founder/REQ-1';

async function restore() {
  await addPeople(backend);
  await backend.put({
    'client_documents/d1': { ...own, title: 'Report' },
    'users/founder/client_documents/d1': { ...own, title: 'Report' },
    'project_requests/r1': {
      ...own,
      requestCode: 'REQ-1',
      scopeSummaryFileStoragePath: `${attachments}/2-newer-scope.pdf`,
      quotationHistory: [{ scopeSummaryFileStoragePath: `${attachments}/1-scope.pdf` }],
      documents: [
        { storagePath: `${attachments}/1-permit.pdf` },
        { url: `https://files.test/o/${encodeURIComponent(`${attachments}/1-older.pdf`)}?alt=media` },
      ],
      isClientEditable: false,
    },
    'project_requests/open': {
      ...own,
      status: 'submitted',
      documents: [{ storagePath: `${attachments}/1-site.pdf` }],
    },
    'project_requests/renewed': {
      ...own,
      status: 'active',
      documents: [{ storagePath: `${attachments}/1-map.pdf` }],
    },
  });
  for (const path of [
    ...['scope', 'site', 'permit', 'older', 'map'].map((name) => `${attachments}/1-${name}.pdf`),
    'quotation-documents/r1/1-q.pdf',
  ]) {
    await backend.storeFile(path, new Uint8Array([1]), 'application/pdf');
  }
}

const admins: Person[] = ['admin'];
const members: Person[] = ['founder', 'member', 'restricted'];

const change = (fields: object) => updateDoc(doc(db, 'users/founder/client_documents/d1'), fields);
async function upload(path: string, contentType = 'application/pdf') {
  const file = ref(storage, path);
  await uploadBytes(file, new Blob(['a']), { contentType });
  await getDownloadURL(file);
}

test.each<[what: string, action: (uid: string) => Promise<unknown>, who: Person[]]>([
  ['issue a document', () => addDoc(collection(db, 'client_documents'), own), ['admin']],
  ['take a document back', () => deleteDoc(doc(db, 'client_documents/d1')), ['admin']],
  ['read a document past the server function', () => readRecord('client_documents/d1'), admins],
  [
    "list a company's documents past the server function",
    () => readRecords(query(collection(db, 'client_documents'), where('companyId', '==', COMPANY))),
    admins,
  ],
  [
    "look for a request's documents in a user's list",
    () =>
      readRecords(query(collection(db, 'users/founder/client_documents'), where('requestId', '==', 'r1'))),
    admins,
  ],
  ['mark a document as sent', () => change({ status: 'sent', sentAt: new Date() }), ['admin']],
  ['put another file behind a document', () => change({ downloadURL: 'https://elsewhere' }), []],

  ['attach a file to a request', () => upload(`${attachments}/3-plan.pdf`), ['admin', ...members]],
  ['attach a web page', () => upload(`${attachments}/3-plan.html`, 'text/html'), []],
  [
    'attach a file to a request that is raised just now',
    (uid) => upload(`request-attachments/${uid}/REQ-2/1-plan.pdf`),
    ['admin', ...members, 'outsider'],
  ],
  [
    'take an attachment away',
    () => deleteObject(ref(storage, `${attachments}/1-site.pdf`)),
    ['admin', ...members],
  ],
  [
    'take one away that is being worked from',
    () => deleteObject(ref(storage, `${attachments}/1-permit.pdf`)),
    admins,
  ],
  ['replace it', () => upload(`${attachments}/1-permit.pdf`), admins],
  ['replace one that is known by its address', () => upload(`${attachments}/1-older.pdf`), admins],
  ['replace one that a later request has taken over', () => upload(`${attachments}/1-map.pdf`), admins],
  [
    'take away the scope that was offered',
    () => deleteObject(ref(storage, `${attachments}/1-scope.pdf`)),
    ['admin'],
  ],
  [
    'ask for the address of the scope that was offered',
    () => getDownloadURL(ref(storage, `${attachments}/1-scope.pdf`)),
    [...admins, 'founder', 'member'],
  ],
  ['replace the scope that is being offered', () => upload(`${attachments}/2-newer-scope.pdf`), ['admin']],
  ['store a quotation', () => upload('quotation-documents/r1/2-q.pdf'), ['admin']],
  [
    'ask for the address of a quotation',
    () => getDownloadURL(ref(storage, 'quotation-documents/r1/1-q.pdf')),
    admins,
  ],
  ['store a report for a client', () => upload('client-documents/founder/1-report.pdf'), ['admin']],
  ['store an internal report', () => upload('operational-job-reports/j1/1-report.pdf'), ['admin']],
  ['leave the folder', () => upload('operational-project-reports/../1-report.pdf'), []],
])('who may %s', async (_, action, who) => {
  expect(await whoCan(action, restore)).toEqual(who);
});
