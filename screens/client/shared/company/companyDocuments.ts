import { canShowDocumentToClient, type CommercialViewer } from '@/company/access/commercialAccess';
import { getCompanyScopedCollectionRows } from '@/company/companyRows';
import type { CompanyScope } from '@/company/companyScope';
import type { Row } from '@/records/storedRecords';
import { memoizeLast } from '@/ui/loading/memoizeLast';
import { uniqueBy, sortNewestFirst } from '@/values/listOrder';
import { firstText, normalizeText } from '@/values/text';

/** Prefix for the ids of documents from members' own lists. Without it, they could clash with the ids of company documents. */
const MEMBER_DOCUMENT_PREFIX = 'user_client_documents-';

type Documents = Row<'client_documents'>[];

/** Returns the company's documents, followed by those in its members' own lists. Most are in both lists and are returned twice. */
export async function readBothDocumentLists(scope: CompanyScope): Promise<Documents> {
  const [companyDocuments, memberDocuments] = await Promise.all([
    getCompanyScopedCollectionRows('client_documents', scope),
    getCompanyScopedCollectionRows('nested_client_documents', scope).catch((error: unknown) => {
      console.warn(`users/${scope.legacyClientId}/client_documents read skipped:`, error);
      return [];
    }),
  ]);
  return joinLists({ companyDocuments, memberDocuments });
}

const joinLists = memoizeLast(
  ({
    companyDocuments,
    memberDocuments,
  }: Record<'companyDocuments' | 'memberDocuments', Documents>): Documents => [
    ...companyDocuments,
    ...memberDocuments.map((row) => ({ ...row, id: MEMBER_DOCUMENT_PREFIX + row.id })),
  ],
);

/** The documents that this member may see, newest first. */
export async function getVisibleDocuments(
  scope: CompanyScope,
  profile: CommercialViewer | null,
): Promise<Documents> {
  return listVisible({ documents: await readBothDocumentLists(scope) }, profile);
}

const listVisible = memoizeLast(
  ({ documents }: { documents: Documents }, profile: CommercialViewer | null): Documents => {
    const visible = keepCompanyCopies(documents).filter((row) => canShowDocumentToClient(row, profile));
    return sortNewestFirst(visible, (row) => row.updatedAt || row.createdAt);
  },
);

/** Removes duplicates. If a document is in the company's list and in a member's own list, the company's copy is kept. */
function keepCompanyCopies(documents: Documents): Documents {
  return uniqueBy(documents, (row) =>
    [
      firstText(row.fileUrl, row.downloadURL, row.url),
      firstText(row.fileName, row.title),
      ...[row.projectId, row.jobId, row.taskId, row.requestId].map(normalizeText),
    ].join('|'),
  );
}
