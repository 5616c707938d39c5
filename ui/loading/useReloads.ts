import { NavigationContext } from 'expo-router/react-navigation';
import { use, useEffect, useEffectEvent, useRef, useState } from 'react';
import { heedFailure } from '@/records/connection/denials';
import { countOwnWrites } from '@/records/followedRecords';
import { useFocusRefresh } from '@/ui/loading/useFocusRefresh';
import { useOnReturn } from '@/ui/loading/useOnReturn';

/** Ends a subscription. Null when there was nothing to follow. */
type Stop = (() => void) | null;

export interface ReloadOptions {
  /**
   * Subscribes to changes and returns how to end that, for one subscription or several. Each signal leads to a new
   * load. It is called again only for another key.
   */
  live?: (reload: () => void, onError: (error: Error) => void) => Stop | Stop[];
  /** Signals within this time lead to a single load. */
  gatherMs?: number;
  /**
   * Whether that time counts from the "first" signal (when absent) or from the "last" one: then it waits until the
   * signals stop.
   */
  gatherFrom?: 'first' | 'last';
  /** While another screen covers this one, signals are only remembered, and one load follows on return. */
  waitWhileCovered?: boolean;
  /** Loads again when the user returns to the screen, at most once a minute. */
  reloadOnFocus?: boolean;
  /** The same at each return, however soon. */
  reloadOnReturn?: boolean;
  /** The same at each return after the user has stored something on other screens. */
  reloadAfterWrites?: boolean;
}

/**
 * Loads the data of `subject` again when something has changed. A reload that has waited for the screen's return is told
 * when the last signal came, unless it is due in any case. Returns the error that has ended the subscription, if
 * there is one.
 */
export function useReloads(
  subject: string,
  reload: (waitingSince?: number) => void,
  {
    live,
    gatherMs = 0,
    gatherFrom = 'first',
    waitWhileCovered = false,
    reloadOnFocus = false,
    reloadOnReturn = false,
    reloadAfterWrites = false,
  }: ReloadOptions,
): Error | null {
  const [failure, setFailure] = useState<Error | null>(null);
  /** When the last signal came that no load has followed yet: 0 for none, Infinity for a load that is due in any case. */
  const owedSince = useRef(0);

  const writesWhenLeft = useRef<number | null>(null);

  const navigation = use(NavigationContext);
  useEffect(
    () =>
      navigation?.addListener('blur', () => {
        if (reloadOnReturn) owedSince.current = Infinity;
        writesWhenLeft.current = countOwnWrites();
      }),
    [navigation, reloadOnReturn],
  );

  // In this order a return loads only once when there are two reasons.
  useFocusRefresh(() => {
    if (reloadOnFocus) owedSince.current = Infinity;
  });
  const isCovered = useOnReturn(() => {
    const hasWritten = writesWhenLeft.current !== null && writesWhenLeft.current !== countOwnWrites();
    const since = reloadAfterWrites && hasWritten ? Infinity : owedSince.current;
    owedSince.current = 0;
    if (since > 0) reload(since);
  });

  const onSignal = useEffectEvent(() => {
    if (waitWhileCovered && isCovered()) owedSince.current = Math.max(owedSince.current, Date.now());
    else reload();
  });
  const subscribe = useEffectEvent(() => {
    const signals = gather(() => onSignal(), gatherMs, gatherFrom);
    const onError = (error: Error) => {
      heedFailure(error);
      setFailure(error);
    };
    const stops = [live?.(signals.add, onError)].flat();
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
