import { getCompanyScopedCollectionRows } from '@/session/company/companyRows';
import type { Row } from '@/session/reads';
import type { CompanyScope } from '@/session/types';
import { keepFirstOfEach } from '@/values/listOrder';
import { firstText, normalizeText } from '@/values/text';

/** Stands before the id of a document from a member's own list, so that it can't be taken for one of the company's. */
export const MEMBER_DOCUMENT_PREFIX = 'user_client_documents-';

/** The company's documents, followed by those in its members' own lists. Most are in both. */
export async function readBothDocumentLists(scope: CompanyScope): Promise<Row[]> {
  const [ofCompany, ofMembers] = await Promise.all([
    getCompanyScopedCollectionRows('client_documents', scope),
    getCompanyScopedCollectionRows('nested_client_documents', scope).catch((error: unknown) => {
      console.warn(`users/${scope.legacyClientId}/client_documents read skipped:`, error);
      return [];
    }),
  ]);
  return [...ofCompany, ...ofMembers.map((row) => ({ ...row, id: MEMBER_DOCUMENT_PREFIX + row.id }))];
}

/** Each document once: of a pair the company's copy stays. */
export async function getClientDocumentRows(scope: CompanyScope): Promise<Row[]> {
  return keepFirstOfEach(await readBothDocumentLists(scope), (row) =>
    [
      firstText(row.fileUrl, row.downloadURL, row.url),
      firstText(row.fileName, row.title),
      ...[row.projectId, row.jobId, row.taskId, row.requestId].map(normalizeText),
    ].join('|'),
  );
}
