import { useRef, useState } from 'react';

// The React Compiler skips a component or hook whose `try` holds a condition or has a `finally`. So an action has no
// `try` of its own: what it does when it fails is a second function.

export interface RunningMark<Name> {
  /** The action that runs, from press to end. */
  running: Name | null;
  /** Does nothing while another one runs. Without `onError`, what the action throws reaches the caller. */
  run: (name: Name, action: () => Promise<unknown>, onError?: (error: unknown) => unknown) => Promise<void>;
}

/** One running mark for several actions that must not overlap, like saving and sending one form. */
export function useRunningMark<Name extends string>(): RunningMark<Name> {
  const [running, setRunning] = useState<Name | null>(null);
  // Two presses can come before the next drawing, so the mark for the test isn't state.
  const isRunning = useRef(false);

  const run: RunningMark<Name>['run'] = async (name, action, onError) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setRunning(name);
    await attempt(action, onError).finally(() => {
      isRunning.current = false;
      setRunning(null);
    });
  };

  return { running, run };
}

/**
 * An action with a running mark of its own: it can't start twice. `onError` gets what it throws, followed by its
 * arguments; without one that reaches the caller of `run`.
 */
export function useAction<Arguments extends unknown[]>(
  action: (...input: Arguments) => Promise<unknown>,
  onError?: NoInfer<(error: unknown, ...input: Arguments) => unknown>,
) {
  const mark = useRunningMark<'action'>();
  return {
    running: mark.running !== null,
    run: (...input: Arguments) =>
      mark.run('action', () => action(...input), onError && ((error) => onError(error, ...input))),
  };
}

async function attempt(action: () => Promise<unknown>, onError?: (error: unknown) => unknown) {
  try {
    await action();
  } catch (error) {
    if (!onError) throw error;
    await onError(error);
  }
}
