import { once } from 'node:events';
import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { Agent, request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { deleteApp, initializeApp } from 'firebase/app';
import {
  connectFirestoreEmulator,
  doc,
  initializeFirestore,
  onSnapshot,
  setDoc,
  setLogLevel,
} from 'firebase/firestore';
import { openDatabase } from '@/backend/database';
import { createDocumentStore } from '@/backend/documents/store';
import { start } from '@/backend/server';
import { anybody } from '@/tests/anybody';
import { bundleOpenBackend, runOpenBackend } from '@/tests/runOpenBackend';

const DOCUMENTS = 'projects/tavrel-local/databases/(default)/documents';

const folders = mkdtempSync(join(tmpdir(), 'backend-'));
const makeFolder = () => mkdtempSync(join(folders, 'data-'));
afterAll(() => rmSync(folders, { recursive: true }));

/** Stores two records at once; false when the backend has gone before it answered. */
function commitPair(agent: Agent, port: number, id: string) {
  const writes = ['left', 'right'].map((side) => ({
    update: { name: `${DOCUMENTS}/${side}/${id}`, fields: { text: { stringValue: id } } },
  }));
  return new Promise<boolean>((resolve) => {
    const call = request({ agent, port, method: 'POST', path: `/v1/${DOCUMENTS}:commit` }, (answer) => {
      answer.resume();
      answer.on('end', () => resolve(answer.statusCode === 200));
      answer.on('error', () => resolve(false));
    });
    call.on('error', () => resolve(false));
    call.end(JSON.stringify({ writes }));
  });
}

describe('every acknowledged write survives', () => {
  const acknowledged: string[] = [];
  const rounds = Array.from({ length: 20 }, (_, index) => index + 1);
  let folder: string;

  beforeAll(() => {
    folder = makeFolder();
    bundleOpenBackend();
  });

  // Each round starts a process on what the kills before it have left.
  test.each(rounds)('kill %i under load', async (round) => {
    const backend = await runOpenBackend(folder);
    const ended = once(backend.process, 'exit');
    const agent = new Agent({ keepAlive: true });
    const enough = acknowledged.length + 1 + Math.floor(Math.random() * 40);
    let isRunning = true;
    const writers = Array.from({ length: 8 }, async (_, writer) => {
      for (let i = 0; isRunning; i++) {
        const id = `${round}-${writer}-${i}`;
        if (await commitPair(agent, backend.port, id)) acknowledged.push(id);
        else isRunning = false;
        // The other writers are in the middle of something.
        if (acknowledged.length === enough) backend.process.kill('SIGKILL');
      }
    });
    await Promise.all([...writers, ended]);
    agent.destroy();

    // Looks at a copy: opening the folder itself would tidy it up for the next round.
    const copy = makeFolder();
    cpSync(folder, copy, { recursive: true });
    const { database, close } = openDatabase(copy);
    const store = createDocumentStore(database);
    expect(acknowledged.filter((id) => !store.get(`left/${id}`) || !store.get(`right/${id}`))).toEqual([]);
    const count = (table: string) =>
      database.prepare(`SELECT count(*) FROM documents WHERE path LIKE ?`).raw().get(table);
    expect(count('left/%')).toEqual(count('right/%'));
    close();
  });
});

test('a client goes on after a restart', async () => {
  setLogLevel('silent');
  const options = { dataFolder: makeFolder(), recordRules: { 'notes/{id}': anybody } };
  const first = await start(options);
  const app = initializeApp({ projectId: 'tavrel-local' });
  const db = initializeFirestore(app, {
    experimentalForceLongPolling: true,
  });
  connectFirestoreEmulator(db, '127.0.0.1', first.port);

  const heard: unknown[] = [];
  let check = () => {};
  const hear = (value: unknown) =>
    new Promise<void>((resolve) => {
      check = () => heard.includes(value) && resolve();
      check();
    });
  onSnapshot(doc(db, 'notes/a'), (note) => {
    heard.push(note.data()?.text);
    check();
  });
  await setDoc(doc(db, 'notes/a'), { text: 'before' });
  await hear('before');
  await first.close();
  const written = setDoc(doc(db, 'notes/b'), { text: 'while it was down' });
  const second = await start({ ...options, port: first.port });
  expect(second.records.get('notes/a')?.data).toEqual({ text: 'before' });
  await written;
  expect(second.records.get('notes/b')?.data).toEqual({ text: 'while it was down' });
  await second.records.commit([{ set: 'notes/a', data: { text: 'after' } }]);
  await hear('after');
  await deleteApp(app);
  await second.close();
});
