import { canOpenCommercialQuotationFiles, canShowDocumentToClient } from '@/company/access/commercialAccess';
import { getCompanyScopedCollectionRows } from '@/company/companyRows';
import type { CompanyViewer } from '@/screens/client/shared/company/useCompanyLoad';
import { CATEGORY_LOOKS } from '@/screens/client/shared/documents/categoryLooks';
import { getClientDocumentById } from '@/screens/client/shared/documents/clientDocumentList';
import { type ClientDocumentItem, toDocumentItem } from '@/screens/client/shared/documents/documentItem';
import { getBroadcastFile, readNotice } from '@/services/communication/notices/noticeRoutes';
import { toDate } from '@/values/storedTimes';
import { normalizeText } from '@/values/text';

/** What the page's address says. It never holds the file's own address, but names a record that does. */
export interface DocumentLink {
  /** Of a row of the client's list, or of the record that `mode` tells. */
  id: string;
  mode: string;
  /** Whose invoice or purchase order it is. */
  projectId: string;
}

type Viewer = Pick<CompanyViewer, 'scope' | 'profile'>;

/** Null when the company has no such file, or this member may not see it. */
export async function loadDocument(
  { id, mode, projectId }: DocumentLink,
  viewer: Viewer,
): Promise<ClientDocumentItem | null> {
  const listed = await getClientDocumentById(viewer.scope, viewer.profile, id, mode, projectId);
  return listed ?? (mode === 'broadcast' ? findBroadcastFile(id, viewer) : null);
}

/** A broadcast's file needn't have been saved as a document. Then only the notices of the broadcast know it. */
async function findBroadcastFile(id: string, { scope, profile }: Viewer): Promise<ClientDocumentItem | null> {
  const notices = await getCompanyScopedCollectionRows('client_notifications', scope, {
    relatedBroadcastId: id,
  });
  const notice = notices.find(({ documentUrl }) => normalizeText(documentUrl));
  const file = notice && getBroadcastFile(readNotice(notice));
  // Older notices don't say what kind of file it is: it may be a quotation.
  const isKnown = file?.type || canOpenCommercialQuotationFiles(profile);
  if (!file || !isKnown || !canShowDocumentToClient(file, profile)) return null;
  return toDocumentItem({
    id,
    title: file.title,
    category: 'broadcast',
    fileName: file.fileName || file.title,
    fileUrl: file.fileUrl,
    sentAt: toDate(notice.createdAt),
    source: 'broadcast',
    sourceCollection: '',
  });
}

/** The list calls a broadcast a "Company Update". */
export function getCategoryLabel({ category }: ClientDocumentItem): string {
  return category === 'broadcast' ? 'Broadcast' : CATEGORY_LOOKS[category].label;
}

export function buildContextRows(document: ClientDocumentItem): Record<string, string | null> {
  const rows = {
    Request: document.requestTitle,
    Project: document.projectTitle,
    'Work Phase': document.jobTitle,
    Activity: document.taskTitle,
    Context: document.source === 'broadcast' ? 'Broadcast update' : null,
  };
  if (Object.values(rows).some(Boolean)) return rows;
  return { Context: document.source === 'company' ? 'Company-wide document' : 'General document' };
}
