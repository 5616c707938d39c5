import { deleteApp, initializeApp } from 'firebase/app';
import {
  collection,
  connectFirestoreEmulator,
  doc,
  getDoc,
  getDocs,
  initializeFirestore,
  query,
  setDoc,
  terminate,
  where,
} from 'firebase/firestore';

import type { Backend } from '@/backend/server';
import { startTestBackend } from '@/tests/backend';

let backend: Backend;
const all = { get: () => true, list: () => true, create: () => true, update: () => true, delete: () => true };

beforeAll(async () => {
  backend = await startTestBackend({ recordRules: { 'notes/{id}': all } });
});
afterAll(() => backend.close());

test('writes and reads', async () => {
  const app = initializeApp({ projectId: 'tavrel-local', apiKey: 'x' }, 'a');
  const db = initializeFirestore(app, { experimentalForceLongPolling: true });
  connectFirestoreEmulator(db, '127.0.0.1', backend.port);
  await setDoc(doc(db, 'notes/a'), { text: 'Grüße 👋', n: 1 });
  expect((await getDoc(doc(db, 'notes/a'))).data()).toEqual({ text: 'Grüße 👋', n: 1 });
  expect((await getDocs(query(collection(db, 'notes'), where('n', '==', 1)))).size).toBe(1);
  await terminate(db);
  await deleteApp(app);
});
