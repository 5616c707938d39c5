import { useEffect, useEffectEvent } from 'react';
import { type AlertText, notifyAlert } from '@/shell/dialogs';
import type { Loaded } from '@/ui/loading/useLoad';

/**
 * Logs a load's failures after `context`. With an `alert` it also tells the user, once, when there is nothing to show:
 * later failures have data to stand beside, and leave a line there.
 */
export function useLoadFailure(
  { data, error, liveError }: Pick<Loaded<unknown>, 'data' | 'error' | 'liveError'>,
  context: string,
  alert?: AlertText,
) {
  const failure = error ?? liveError;
  useEffect(() => {
    if (failure) console.warn(context, failure);
  }, [context, failure]);

  const hasNothing = error !== null && data === undefined;
  const tell = useEffectEvent(() => alert && notifyAlert(...alert));
  useEffect(() => {
    if (hasNothing) tell();
  }, [hasNothing]);
}
