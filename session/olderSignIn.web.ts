import { readFields } from '@/values/recordShape';

// Until the end of 2026 browsers kept the sign-in in their database, where the client library had named all this.
const DATABASE = 'firebaseLocalStorageDb';
const STORE = 'firebaseLocalStorage';
const SIGN_IN = 'firebase:authUser:';

const MOVED = 'tavrel_sign_in_moved';
const PATIENCE_MS = 2000;

/** Moves a sign-in to where it is kept now. To be awaited before anything asks who is signed in. */
export async function moveOlderSignIn(): Promise<void> {
  try {
    await moveOnce();
  } catch (error) {
    // Where the browser blocks site data, there is none to move.
    console.warn('The older sign-in could not be moved:', error);
  }
}

async function moveOnce(): Promise<void> {
  if (localStorage.getItem(MOVED)) return;
  const isDone = await Promise.race([
    move().then(
      () => true,
      () => true,
    ),
    // A page that was left can still hold the database. Then the next start tries again.
    new Promise<boolean>((resolve) => setTimeout(() => resolve(false), PATIENCE_MS)),
  ]);
  if (isDone) localStorage.setItem(MOVED, 'true');
}

async function move(): Promise<void> {
  const opening = indexedDB.open(DATABASE);
  // There is none, and none is to be made.
  opening.addEventListener('upgradeneeded', () => opening.transaction?.abort());
  const database = await resultOf(opening);
  const store = database.transaction(STORE, 'readwrite').objectStore(STORE);
  for (const entry of await resultOf<unknown[]>(store.getAll())) {
    const { fbase_key: key, value } = readFields(entry);
    if (typeof key === 'string' && key.startsWith(SIGN_IN) && !localStorage.getItem(key)) {
      localStorage.setItem(key, JSON.stringify(value));
    }
  }
  // Otherwise it would stay there after signing out.
  await resultOf(store.clear());
  database.close();
}

function resultOf<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.addEventListener('success', () => resolve(request.result));
    request.addEventListener('error', () =>
      reject(request.error ?? new Error('The older sign-in is out of reach.')),
    );
  });
}
