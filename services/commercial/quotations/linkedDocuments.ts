import { query, where } from 'firebase/firestore';
import { recordsIn } from '@/records/places';
import { readRecords } from '@/records/reads';
import type { Row } from '@/records/storedRecords';
import { readProtectedQuotationDocument } from '@/services/commercial/quotations/quotationDocuments';
import type { QuotationDocumentMeta } from '@/services/commercial/quotations/quotationRecord';
import { uniqueBy, sortNewestFirst } from '@/values/listOrder';
import { toDate } from '@/values/storedTimes';
import { firstText, normalizeText, normalizeWord } from '@/values/text';

// Finds the file to send with a quotation. The file's location is stored in a record that only administrators can read. For older
// requests, the file is in the client's list of documents.

export interface LinkedQuotationDocument {
  id: string;
  title: string;
  fileName: string;
  fileUrl: string;
  storagePath: string;
  referenceCode: string;
  description: string;
  category: string;
  status: string;
  createdAt: Date | null;
  sourceCollection: 'protected_request_commercial' | 'user_client_documents';
}

/**
 * Returns the quotation files of a request, newest first. Throws if some of them can't be read. Otherwise an older file could seem
 * to be the current one.
 */
export async function loadLinkedQuotationDocuments(
  request: Row<'project_requests'>,
  /** The file from the request's `RequestCommercial` record, if the caller has already read it. */
  protectedFile?: QuotationDocumentMeta | null,
): Promise<LinkedQuotationDocument[]> {
  const clientId = normalizeText(request.clientId);
  if (!clientId) return [];
  const [uploaded, issued] = await Promise.all([
    protectedFile === undefined
      ? readProtectedQuotationDocument(request.id, { prefer: 'draft' })
      : protectedFile,
    readRecords(query(recordsIn(`users/${clientId}/client_documents`), where('requestId', '==', request.id))),
  ]);
  const documents = [
    ...(uploaded?.url || uploaded?.name ? [describeUploaded(uploaded, request)] : []),
    ...newestFirst(
      issued.filter(({ category }) => /quotation|quote/.test(normalizeWord(category))).map(describeIssued),
    ),
  ].filter(({ fileUrl, title, fileName }) => fileUrl || title || fileName);
  return newestFirst(
    uniqueBy(documents, ({ fileUrl, title, fileName }) => normalizeWord(`${fileUrl}|${title || fileName}`)),
  );
}

function newestFirst(documents: readonly LinkedQuotationDocument[]): LinkedQuotationDocument[] {
  return sortNewestFirst(documents, ({ createdAt }) => createdAt);
}

/** Whether the document has a stored file. A name or an id alone isn't enough. */
export function hasRealQuotationDocument({ fileUrl, storagePath }: LinkedQuotationDocument): boolean {
  return Boolean(fileUrl || storagePath);
}

function describeUploaded(
  file: QuotationDocumentMeta,
  request: Row<'project_requests'>,
): LinkedQuotationDocument {
  const name = file.name ?? 'Protected Quotation Document';
  return {
    id: file.documentId ?? `protected-${request.id}`,
    title: name,
    fileName: name,
    fileUrl: file.url ?? '',
    storagePath: file.storagePath ?? '',
    referenceCode: '',
    description: '',
    category: '',
    status: firstText(request.quotationStatus, 'draft'),
    createdAt: file.updatedAt ?? toDate(request.updatedAt) ?? toDate(request.createdAt),
    sourceCollection: 'protected_request_commercial',
  };
}

function describeIssued(document: Row<'users/client_documents'>): LinkedQuotationDocument {
  return {
    id: document.id,
    title: normalizeText(document.title),
    fileName: normalizeText(document.fileName),
    fileUrl: firstText(document.fileUrl, document.downloadURL),
    storagePath: normalizeText(document.storagePath),
    referenceCode: normalizeText(document.referenceCode),
    description: normalizeText(document.description),
    category: normalizeText(document.category),
    status: normalizeText(document.status),
    createdAt: toDate(document.createdAt),
    sourceCollection: 'user_client_documents',
  };
}
