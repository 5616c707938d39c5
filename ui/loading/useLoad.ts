import { hashKey, useQuery, type QueryKey } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { subscribeConnection } from '@/session/liveSubscriptions';
import { loadedData } from '@/session/loadedData';
import { type ReloadOptions, useReloads } from '@/ui/loading/useReloads';

export interface LoadOptions extends ReloadOptions {
  /** False while what the load needs isn't known yet. */
  enabled?: boolean;
}

export interface Loaded<Data> {
  /** The last good answer for this key, kept when a reload fails. */
  data: Data | undefined;
  /** Why the last load failed. */
  error: Error | null;
  /** Why no more signals come. The data are right, but won't follow changes. */
  liveError: Error | null;
  /** The data come from a load that began after the opening, not from the last visit. Only then is "not found" true. */
  fresh: boolean;
  /** The first load runs and there is nothing to show yet. */
  loading: boolean;
  /** A reload that was asked for through `reload` runs. Those after a signal don't show. */
  refreshing: boolean;
  /** Loads again and shows it. Never throws: a failure stands in `error`. */
  reload: () => Promise<void>;
  /** Shows at once what was just stored, and loads again behind it. */
  change: (update: (data: NonNullable<Data>) => Data) => Promise<void>;
}

/** The load that follows the loss of the backend fails, which is how a page learns of it; the next one makes up for it. */
const WITH_CONNECTION: ReloadOptions = { live: subscribeConnection, waitWhileCovered: true };

/**
 * A screen's data. The key holds everything that the answer depends on (account, company, access right, id): another
 * key starts afresh. A screen that was open before shows its last data at once and refreshes behind it.
 */
export function useLoad<Data>(
  key: QueryKey,
  load: () => Promise<Data>,
  { enabled = true, ...reloads }: LoadOptions = {},
): Loaded<Data> {
  const hash = hashKey(key);
  const openedAt = useOpening(key, hash);
  const { data, error, isLoading } = useQuery(
    {
      queryKey: key,
      queryFn: async (): Promise<Answer<Data>> => ({ beganAt: nextMoment(), value: await load() }),
      select: ({ beganAt, value }) => ({ value, fresh: beganAt > openedAt }),
      enabled,
    },
    loadedData,
  );
  const [refreshing, setRefreshing] = useState(false);

  // A failed first load stays on the screen while the next one runs; otherwise each signal would make it blink.
  const [failure, setFailure] = useState<{ hash: string; error: Error }>();
  if (error && failure?.error !== error) setFailure({ hash, error });
  const shownError = error ?? (isLoading && failure?.hash === hash ? failure.error : null);

  const liveError = useReloads(hash, () => void loadAgain(key), enabled ? reloads : {});
  useReloads(hash, () => void loadAgain(key), enabled ? WITH_CONNECTION : {});

  async function reload() {
    setRefreshing(true);
    await loadAgain(key);
    setRefreshing(false);
  }

  async function change(update: (shown: NonNullable<Data>) => Data) {
    // A load that runs may have read too early.
    await loadedData.cancelQueries({ queryKey: key, exact: true });
    loadedData.setQueryData<Answer<Data>>(key, (shown) =>
      shown?.value ? { ...shown, value: update(shown.value) } : undefined,
    );
    await loadAgain(key);
  }

  return {
    data: data?.value,
    error: shownError,
    liveError,
    fresh: data?.fresh ?? false,
    loading: isLoading && !shownError,
    refreshing,
    reload,
    change,
  };
}

/** What is kept under a key. */
interface Answer<Data> {
  beganAt: number;
  value: Data;
}

let lastMoment = 0;

/** Puts openings and loads in order, which a clock can't within one millisecond. */
function nextMoment(): number {
  lastMoment += 1;
  return lastMoment;
}

/** The moment at which the screen began to show this key. */
function useOpening(key: QueryKey, hash: string): number {
  const open = () => ({ hash, at: nextMoment(), wasLoading: isLoadRunning(key) });
  const [opening, setOpening] = useState(open);
  const current = opening.hash === hash ? opening : open();
  if (current !== opening) setOpening(current);

  // The screen shares a load that was running already, and that may have read too early.
  const loadOnceMore = useEffectEvent(() => void loadAgain(key));
  useEffect(() => {
    if (opening.wasLoading) loadOnceMore();
  }, [opening]);
  return current.at;
}

function isLoadRunning(key: QueryKey): boolean {
  return loadedData.isFetching({ queryKey: key, exact: true }) > 0;
}

/** By key: the load that follows the one that is running. */
const following = new Map<string, Promise<void>>();

/** One load at a time, and whoever asks during a load gets exactly one more: the running one may have read too early. */
export function loadAgain(key: QueryKey): Promise<void> {
  const hash = hashKey(key);
  const isRunning = isLoadRunning(key);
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
