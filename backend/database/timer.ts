import { clearTimeout, setTimeout } from 'node:timers';

/** One action that waits for its time. Starting again replaces it; it never keeps the process alive. */
export function createTimer() {
  let waiting: NodeJS.Timeout | undefined;
  return {
    start(ms: number, action: () => void) {
      clearTimeout(waiting);
      waiting = setTimeout(action, ms);
      waiting.unref();
    },
    stop: () => clearTimeout(waiting),
  };
}

export type Timer = ReturnType<typeof createTimer>;
