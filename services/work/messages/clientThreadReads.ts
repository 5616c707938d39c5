import { limit, query, where } from 'firebase/firestore';
import {
  CLIENT_THREADS,
  type ClientAdminMessage,
  normalizeClientAdminMessage,
} from '@/services/work/messages/clientThreadRecord';
import { getCompanyScopedCollectionRows, resolveCompanyScope } from '@/session/company/companyRows';
import {
  subscribeCompanyScopedRecentCollection,
  subscribeQueryAndConnection,
} from '@/session/liveSubscriptions';
import { recordsIn } from '@/session/places';
import { readRecords } from '@/session/reads';
import type { Row } from '@/session/storedRecords';
import type { CompanyScope } from '@/session/types';
import { sortNewestFirst } from '@/values/listOrder';

/** The threads of the client's company, whichever member they are with. The latest changed comes first. */
export async function listClientAdminMessagesForClient(
  clientId: string,
  companyId?: string,
): Promise<ClientAdminMessage[]> {
  const scope = resolveCompanyScope(clientId, companyId);
  return sortNewest(await getCompanyScopedCollectionRows(CLIENT_THREADS, scope));
}

/** Signals each change of the company's latest threads, and when the backend is lost or back. */
export function subscribeClientThreads(
  scope: CompanyScope,
  onChange: () => void,
  onError: (error: Error) => void,
) {
  const anyOwn = query(recordsIn(CLIENT_THREADS), where('clientId', '==', scope.uid), limit(1));
  return [
    subscribeCompanyScopedRecentCollection(CLIENT_THREADS, scope, onChange, {}, onError),
    subscribeQueryAndConnection(anyOwn, onChange, onError),
  ];
}

/** The threads of all companies, the latest changed first. */
export async function listClientAdminMessagesForAdmin(): Promise<ClientAdminMessage[]> {
  return sortNewest(await readRecords(recordsIn(CLIENT_THREADS)));
}

function sortNewest(rows: Row<typeof CLIENT_THREADS>[]): ClientAdminMessage[] {
  const threads = rows.map(normalizeClientAdminMessage);
  return sortNewestFirst(threads, ({ updatedAt, createdAt }) => updatedAt ?? createdAt);
}
