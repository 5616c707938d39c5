import { initializeApp } from 'firebase/app';
import {
  collection,
  connectFirestoreEmulator,
  doc,
  type Firestore,
  getDoc,
  getDocs,
  initializeFirestore,
  limit,
  onSnapshot,
  orderBy,
  query,
  setDoc,
  setLogLevel,
  terminate,
  where,
} from 'firebase/firestore';

import { deriveWorkStatuses } from '@/services/work/statusDerivation';
import { createWork } from '@/services/work/statusDerivation.bench';

/** Milliseconds by what was measured. */
export type Times = Record<string, number[]>;

setLogLevel('silent');
let clientCount = 0;

/** A client as if on a device of its own: each host name has its own connections. */
function connect(port: number) {
  clientCount += 1;
  const name = `client${clientCount}`;
  const host = typeof window === 'undefined' ? '127.0.0.1' : `${name}.localhost`;
  const db = initializeFirestore(initializeApp({ projectId: 'tavrel-local' }, name), {});
  connectFirestoreEmulator(db, host, port);
  return db;
}

async function repeat(times: number, action: (i: number) => unknown) {
  const taken: number[] = [];
  for (let i = 0; i < times; i++) {
    const begin = performance.now();
    // oxlint-disable-next-line no-await-in-loop -- one at a time is what is measured
    await action(i);
    taken.push(performance.now() - begin);
  }
  return taken;
}

/** Each time in a client that is connected and knows no record: it searches all those that it has kept, too. */
async function repeatAfresh(times: number, port: number, action: (db: Firestore, i: number) => unknown) {
  const taken: number[] = [];
  for (let i = 0; i < times; i++) {
    const db = connect(port);
    // oxlint-disable no-await-in-loop -- one at a time is what is measured
    await getDoc(doc(db, 'single/none'));
    taken.push(...(await repeat(1, () => action(db, i))));
    await terminate(db);
    // oxlint-enable no-await-in-loop
  }
  return taken;
}

/** A promise to be kept from outside. */
function signal() {
  let give = () => {};
  const given = new Promise<void>((resolve) => {
    give = resolve;
  });
  return { give, given };
}

/** The backend holds 1,000 records in "thousand" and 100,000 in "many", in groups of 50. */
export async function measure(port: number): Promise<Times> {
  const here = connect(port);
  const there = connect(port);
  const times: Times = {};

  const one = doc(there, 'single/one');
  await setDoc(one, { n: 0 });
  times['Write acknowledged'] = await repeat(200, (n) => setDoc(one, { n }));
  times['One record read'] = await repeat(100, () => getDoc(doc(here, 'single/one')));

  let heard = signal();
  const stop = onSnapshot(doc(here, 'single/two'), () => heard.give());
  await heard.given;
  times["Another client's write until the listener fires"] = await repeat(100, (n) => {
    heard = signal();
    void setDoc(doc(there, 'single/two'), { n });
    return heard.given;
  });
  stop();

  const thousand = (db: Firestore) => getDocs(collection(db, 'thousand'));
  times['1,000 records queried, first time'] = await repeatAfresh(20, port, thousand);
  await thousand(here);
  times['1,000 records queried, again'] = await repeat(20, () => thousand(here));

  let waiting = 200;
  let all = signal();
  const stops = Array.from({ length: 200 }, (_, i) =>
    onSnapshot(query(collection(here, 'busy'), where('n', '>=', -i)), () => {
      waiting -= 1;
      if (waiting === 0) all.give();
    }),
  );
  await all.given;
  times['One write until 200 listeners have it'] = await repeat(30, (n) => {
    waiting = 200;
    all = signal();
    void setDoc(doc(there, 'busy/one'), { n });
    return all.given;
  });
  for (const end of stops) end();

  const group = (db: Firestore, i: number) =>
    getDocs(query(collection(db, 'many'), where('group', '==', `g${i}`)));
  // The backend makes its index.
  await group(here, 0);
  times['50 of 100,000 records by a field'] = await repeatAfresh(50, port, group);
  times['The newest 50 of 100,000 records'] = await repeat(5, () =>
    getDocs(query(collection(here, 'many'), orderBy('n', 'desc'), limit(50))),
  );

  const work = createWork(100);
  times['Statuses of 2,000 activities in 100 projects'] = await repeat(50, () => deriveWorkStatuses(work));
  return times;
}
