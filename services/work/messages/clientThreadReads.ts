import { collection } from 'firebase/firestore';
import {
  CLIENT_THREADS,
  type ClientAdminMessage,
  normalizeClientAdminMessage,
} from '@/services/work/messages/clientThreadRecord';
import { db } from '@/session/backend';
import { getCompanyScopedCollectionRows, resolveCompanyScope } from '@/session/company/companyRows';
import { readRecords, type Row } from '@/session/reads';
import { sortNewestFirst } from '@/values/listOrder';

/** The threads of the client's company, whichever member they are with, the last touched first. */
export async function listClientAdminMessagesForClient(
  clientId: string,
  companyId?: string,
): Promise<ClientAdminMessage[]> {
  const scope = resolveCompanyScope(clientId, companyId);
  return sortNewest(await getCompanyScopedCollectionRows(CLIENT_THREADS, scope));
}

/** Every company's threads, the last touched first. */
export async function listClientAdminMessagesForAdmin(): Promise<ClientAdminMessage[]> {
  return sortNewest(await readRecords(collection(db, CLIENT_THREADS)));
}

function sortNewest(rows: Row[]): ClientAdminMessage[] {
  const threads = rows.map(normalizeClientAdminMessage);
  return sortNewestFirst(threads, ({ updatedAt, createdAt }) => updatedAt ?? createdAt);
}
