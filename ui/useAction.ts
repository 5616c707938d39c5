import { useRef, useState } from 'react';

/**
 * An action with its running mark, which holds from press to end: it can't start twice. What it throws reaches the
 * caller of `run`.
 */
export function useAction<Arguments extends unknown[]>(action: (...input: Arguments) => Promise<void>) {
  const [running, setRunning] = useState(false);
  // Two presses can come before the next drawing, so the mark for the test isn't state.
  const isRunning = useRef(false);

  async function run(...input: Arguments) {
    if (isRunning.current) return;
    isRunning.current = true;
    setRunning(true);
    try {
      await action(...input);
    } finally {
      isRunning.current = false;
      setRunning(false);
    }
  }

  return { run, running };
}
