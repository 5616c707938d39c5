import { clearTimeout, setTimeout } from 'node:timers';

/** One action that waits for its time. Starting again replaces it; it never keeps the process alive. */
export function createTimer() {
  // React Native's types for the same global name are in the way.
  let waiting: NodeJS.Timeout | undefined;
  return {
    start(ms: number, action: () => void) {
      clearTimeout(waiting);
      waiting = setTimeout(action, ms) as unknown as NodeJS.Timeout;
      waiting.unref();
    },
    stop() {
      clearTimeout(waiting);
    },
  };
}

export type Timer = ReturnType<typeof createTimer>;
