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
  where,
} from 'firebase/firestore';

/** Milliseconds by what was measured. */
export type Times = Record<string, number[]>;

setLogLevel('silent');
const connected: Record<string, Firestore> = {};

/** Two clients, as if on two devices; each host name has connections of its own. */
function connect(name: string, port: number) {
  const host = typeof window === 'undefined' ? '127.0.0.1' : `${name}.localhost`;
  const db = initializeFirestore(initializeApp({ projectId: 'tavrel-local' }, name), {});
  connectFirestoreEmulator(db, host, port);
  return db;
}

async function repeat(times: number, action: (i: number) => Promise<unknown>) {
  const taken: number[] = [];
  for (let i = 0; i < times; i++) {
    const begin = performance.now();
    // oxlint-disable-next-line no-await-in-loop -- one at a time is what is measured
    await action(i);
    taken.push(performance.now() - begin);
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
  const here = (connected.here ??= connect('here', port));
  const there = (connected.there ??= connect('there', port));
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

  const thousand = () => getDocs(collection(here, 'thousand'));
  times['1,000 records queried, first time'] = await repeat(1, thousand);
  times['1,000 records queried, again'] = await repeat(20, thousand);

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

  const many = collection(here, 'many');
  const group = (i: number) => getDocs(query(many, where('group', '==', `g${i}`)));
  await group(0);
  times['50 of 100,000 records by a field'] = await repeat(50, (i) => group(i + 1));
  times['The newest 50 of 100,000 records'] = await repeat(5, () =>
    getDocs(query(many, orderBy('n', 'desc'), limit(50))),
  );
  return times;
}
