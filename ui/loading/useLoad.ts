import { hashKey, useQuery, type QueryKey } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { loadedData } from '@/session/loadedData';

export interface LoadOptions {
  /** Subscribes to changes and answers how to end that. Each signal leads to a new load. */
  live?: (reload: () => void) => () => void;
  /** False while what the load needs isn't known yet. */
  enabled?: boolean;
}

export interface Loaded<Data> {
  /** The last good answer for this key, kept when a reload fails. */
  data: Data | undefined;
  /** Why the last load failed. */
  error: Error | null;
  /** The first load runs and there is nothing to show yet. */
  loading: boolean;
  /** A reload that was asked for through `reload` runs. Those after a signal don't show. */
  refreshing: boolean;
  /** Loads again and shows it. Never throws: a failure stands in `error`. */
  reload: () => Promise<void>;
  /** Shows at once what was just stored, and loads again behind it. */
  change: (update: (data: Data) => Data) => Promise<void>;
}

/**
 * A screen's data. The key holds everything that the answer depends on (account, company, access right, id): another
 * key starts afresh. A screen that was open before shows its last data at once and refreshes behind it.
 */
export function useLoad<Data>(
  key: QueryKey,
  load: () => Promise<Data>,
  { live, enabled = true }: LoadOptions = {},
): Loaded<Data> {
  const { data, error, isLoading } = useQuery({ queryKey: key, queryFn: load, enabled }, loadedData);
  const [refreshing, setRefreshing] = useState(false);
  const hash = hashKey(key);

  // A failed first load stays on the screen while the next one runs; otherwise each signal would make it blink.
  const [failure, setFailure] = useState<{ hash: string; error: Error }>();
  if (error && failure?.error !== error) setFailure({ hash, error });
  const shownError = error ?? (isLoading && failure?.hash === hash ? failure.error : null);

  const isLive = enabled && live !== undefined;
  const subscribe = useEffectEvent(() => live?.(() => void loadAgain(key)));
  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- another key is another subscription
  useEffect(() => (isLive ? subscribe() : undefined), [hash, isLive]);

  async function reload() {
    setRefreshing(true);
    await loadAgain(key);
    setRefreshing(false);
  }

  async function change(update: (shown: Data) => Data) {
    // A load that runs may have read too early.
    await loadedData.cancelQueries({ queryKey: key, exact: true });
    loadedData.setQueryData<Data>(key, (shown) => shown && update(shown));
    await loadAgain(key);
  }

  return { data, error: shownError, loading: isLoading && !shownError, refreshing, reload, change };
}

/** By key: the load that follows the one that is running. */
const following = new Map<string, Promise<void>>();

/** One load at a time, and whoever asks during a load gets exactly one more: the running one may have read too early. */
export function loadAgain(key: QueryKey): Promise<void> {
  const hash = hashKey(key);
  const isRunning = loadedData.isFetching({ queryKey: key, exact: true }) > 0;
  const current = loadedData.refetchQueries({ queryKey: key, exact: true }, { cancelRefetch: false });
  if (!isRunning) return current;
  const next =
    following.get(hash) ??
    current.then(() => {
      following.delete(hash);
      return loadAgain(key);
    });
  following.set(hash, next);
  return next;
}
