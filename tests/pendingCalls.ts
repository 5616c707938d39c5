type Firestore = typeof import('firebase/firestore');

/** The reads and writes that the app is running, including background work and the pauses before a retry. */
const pending = new Set<Promise<unknown>>();

/** Wraps a function so that `waitForPendingCalls` waits for the promises that it returns. */
function track<Run extends (...args: never[]) => Promise<unknown>>(run: Run): Run {
  const tracked = (...args: Parameters<Run>) => {
    const call = run(...args);
    pending.add(call);
    const end = () => void pending.delete(call);
    call.then(end, end);
    return call;
  };
  return tracked as Run;
}

// The original function, because a test may replace the clock.
const { setTimeout: wait } = globalThis;

/** Waits until all reads and writes have ended, including those that follow from them. */
export async function waitForPendingCalls(): Promise<void> {
  for (let quietTurns = 0; quietTurns < 3; quietTurns += 1) {
    if (pending.size > 0) quietTurns = 0;
    // oxlint-disable-next-line no-await-in-loop -- one after the other
    await Promise.allSettled(pending);
    // oxlint-disable-next-line no-await-in-loop -- one after the other
    await new Promise((resolve) => void wait(resolve));
  }
}

/** Replaces the app's pause between two attempts, which would take seconds. */
export const pause = track(() => new Promise<void>((resolve) => void wait(resolve, 10)));

export function trackFirestore(library: Firestore): Firestore {
  return {
    ...library,
    getDocFromServer: track(library.getDocFromServer),
    getDocsFromServer: track(library.getDocsFromServer),
    runTransaction: track(library.runTransaction),
  };
}
