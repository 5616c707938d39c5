import type { FirestoreError } from 'firebase/firestore';
import { AppState } from 'react-native';
import { isReadByServer } from '@/company/companyRows';
import type { CompanyScope } from '@/company/companyScope';
import {
  type RecentCollectionFilter,
  type RecentCollectionOptions,
  type RecentListenerOptions,
  type Signal,
  subscribeRecentCollection,
} from '@/records/liveSubscriptions';
import { normalizeText } from '@/values/text';

/** Records that the server chooses can't be followed, so their screens load again at this interval. */
const POLLING_PERIOD = 30_000;

/** Follows one company's records: newer ones by their company, older ones by their client user. */
export function subscribeCompanyScopedRecentCollection(
  collectionName: string,
  scope: CompanyScope,
  onChange: Signal,
  options: RecentCollectionOptions = {},
  onError?: (error: FirestoreError) => void,
  listenerOptions?: RecentListenerOptions,
): Signal {
  if (isReadByServer(collectionName)) {
    return pollWhileSeen(onChange);
  }
  const owners = {
    companyId: normalizeText(scope.companyId),
    clientId: normalizeText(scope.legacyClientId),
  };
  const stops = Object.entries(owners)
    .filter(([, value]) => value)
    .map(([field, value]) => {
      const filters: RecentCollectionFilter[] = [{ field, operator: '==', value }];
      return subscribeRecentCollection(
        collectionName,
        onChange,
        { ...options, filters },
        onError,
        listenerOptions,
      );
    });
  return () => stops.forEach((stop) => stop());
}

/** While the app is out of sight, in a hidden tab for example, its signals wait and become one on its return. */
function pollWhileSeen(onChange: Signal): Signal {
  let isOwed = false;
  const timer = setInterval(() => {
    if (AppState.currentState === 'background') isOwed = true;
    else onChange();
  }, POLLING_PERIOD);
  const appState = AppState.addEventListener('change', (state) => {
    if (state !== 'active' || !isOwed) return;
    isOwed = false;
    onChange();
  });
  return () => {
    clearInterval(timer);
    appState.remove();
  };
}
