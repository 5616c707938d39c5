import { QueryCache, QueryClient } from '@tanstack/react-query';
import { heedFailure } from '@/records/connection/denials';

/** What the screens have loaded. A failed load is reported at once, without silent retries. */
export const loadedData = new QueryClient({
  queryCache: new QueryCache({ onError: heedFailure }),
  defaultOptions: {
    queries: {
      networkMode: 'always',
      retry: false,
      // Screens decide when to load again: on focus and on live signals.
      refetchOnWindowFocus: false,
      refetchOnReconnect: false,
      staleTime: 0,
      gcTime: 10 * 60_000,
    },
  },
});

const besides: Map<unknown, unknown>[] = [];

/** A place for what is kept of the loaded data outside the loads. */
export function keepBesides<Key, Value>(): Map<Key, Value> {
  const place = new Map<Key, Value>();
  besides.push(place);
  return place;
}

/** Nothing that one account has loaded may be left for the next. */
export function forgetLoadedData() {
  loadedData.clear();
  for (const place of besides) place.clear();
}
