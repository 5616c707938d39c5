import { NavigationContext } from 'expo-router/react-navigation';
import { use, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useFocusRefresh } from '@/ui/loading/useFocusRefresh';
import { useOnReturn } from '@/ui/loading/useOnReturn';

/** Ends a subscription. Null stands for one that had nothing to follow. */
type Stop = (() => void) | null;

export interface ReloadOptions {
  /**
   * Subscribes to changes and answers how to end that, for one subscription or several. Each signal leads to a new load.
   * It is called again only for another key.
   */
  live?: (reload: () => void, onError: (error: Error) => void) => Stop | Stop[];
  /** Signals within this time lead to one load. */
  gatherMs?: number;
  /** That time counts from the "first" signal when absent; from the "last" one it waits until they have ceased. */
  gatherFrom?: 'first' | 'last';
  /** While another screen covers this one a signal is only noted, and one load follows on return. */
  waitWhileCovered?: boolean;
  /** Coming back to the screen loads again, at most once a minute. */
  reloadOnFocus?: boolean;
  /** The same each time, however soon. */
  reloadOnReturn?: boolean;
}

/** When the data of `subject` are loaded again without anybody asking. Answers why signals have stopped, if they have. */
export function useReloads(
  subject: string,
  reload: () => void,
  {
    live,
    gatherMs = 0,
    gatherFrom = 'first',
    waitWhileCovered = false,
    reloadOnFocus = false,
    reloadOnReturn = false,
  }: ReloadOptions,
): Error | null {
  const [failure, setFailure] = useState<Error | null>(null);
  const isOwed = useRef(false);

  const navigation = use(NavigationContext);
  useEffect(
    () =>
      navigation?.addListener('blur', () => {
        if (reloadOnReturn) isOwed.current = true;
      }),
    [navigation, reloadOnReturn],
  );

  // In this order: a return with both reasons loads once.
  useFocusRefresh(() => {
    if (reloadOnFocus) isOwed.current = true;
  });
  const isCovered = useOnReturn(() => {
    if (!isOwed.current) return;
    isOwed.current = false;
    reload();
  });

  const onSignal = useEffectEvent(() => {
    if (waitWhileCovered && isCovered()) isOwed.current = true;
    else reload();
  });
  const subscribe = useEffectEvent(() => {
    const signals = gather(() => onSignal(), gatherMs, gatherFrom);
    const stops = [live?.(signals.add, setFailure)].flat();
    return () => {
      for (const stop of stops) stop?.();
      signals.drop();
      setFailure(null);
    };
  });
  const isLive = live !== undefined;
  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- another subject is another subscription
  useEffect(() => (isLive ? subscribe() : undefined), [subject, isLive]);

  return failure;
}

function gather(pass: () => void, ms: number, from: 'first' | 'last') {
  let timer: ReturnType<typeof setTimeout> | undefined;
  function drop() {
    clearTimeout(timer);
    timer = undefined;
  }
  function add() {
    if (from === 'last') drop();
    timer ??= setTimeout(() => {
      drop();
      pass();
    }, ms);
  }
  return { add: ms > 0 ? add : pass, drop };
}
