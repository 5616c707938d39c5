type Firestore = typeof import('firebase/firestore');

/** What the app reads and writes at the moment, also behind an action, and also while it pauses before the next try. */
const open = new Set<Promise<unknown>>();

/** Lets `finishWork` know of what a function does until its promise ends. */
function follow<Run extends (...args: never[]) => Promise<unknown>>(run: Run): Run {
  const followed = (...args: Parameters<Run>) => {
    const work = run(...args);
    open.add(work);
    const end = () => void open.delete(work);
    work.then(end, end);
    return work;
  };
  return followed as Run;
}

// A test may replace the clock.
const { setTimeout: wait } = globalThis;

/** Waits until nothing is read or written, and nothing more follows from it. */
export async function finishWork(): Promise<void> {
  for (let quietTurns = 0; quietTurns < 3; quietTurns += 1) {
    if (open.size > 0) quietTurns = 0;
    // oxlint-disable-next-line no-await-in-loop -- one after the other
    await Promise.allSettled(open);
    // oxlint-disable-next-line no-await-in-loop -- one after the other
    await new Promise((resolve) => void wait(resolve));
  }
}

/** Between two tries the app pauses for seconds, which no test needs. */
export const pause = follow(() => new Promise<void>((resolve) => void wait(resolve, 10)));

export function followFirestore(library: Firestore): Firestore {
  return {
    ...library,
    getDocFromServer: follow(library.getDocFromServer),
    getDocsFromServer: follow(library.getDocsFromServer),
    runTransaction: follow(library.runTransaction),
  };
}
