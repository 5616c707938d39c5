import type { Fields, RecordReader } from '@/backend/records';
import {
  COMMERCIAL_QUOTATION_FILE_FIELDS,
  COMMERCIAL_RESTRICTED_FIELDS,
} from '@/company/access/commercialAccess';
import { normalizeDateForQuotationComparison as dayOf } from '@/services/commercial/quotations/quotationDates';
import {
  type QuotationVersionLike,
  SUPPORT_FILE_FIELDS,
} from '@/services/commercial/quotations/quotationRecord';
import { getLatestQuotationHistoryEntry } from '@/services/commercial/quotations/quotationVersions';
import { isQuotationSent } from '@/services/commercial/requests/requestStatus';
import { textOrNull } from '@/values/text';

// A request holds its quotation as administrators are preparing it. Clients read the one that they were sent.

/** The terms of a quotation, as a version names them and as a request does. */
const TERMS: Record<string, string[]> = {
  amount: ['quotationAmount', 'estimatedCost'],
  currency: ['quotationCurrency'],
  estimatedDuration: ['estimatedDuration'],
  targetCompletionDate: ['targetCompletionDate'],
  scopeSummary: ['adminScopeSummary', 'adminAdjustedScope'],
  executionPlan: ['adminExecutionPlan', 'adminAdjustedPlan'],
  changeSummary: ['changeSummary'],
  whyChanged: ['whyChanged'],
  ...Object.fromEntries(SUPPORT_FILE_FIELDS.map((field) => [field, [field]])),
};

/** Where a copied package leaves the address of another request's file, even of another company's. */
const COPIED_FILE = ['quotationDocumentName', 'quotationDocumentUrl', 'quotationDocumentStoragePath'];

/** The client's title may be changed before; he sees that at once. */
const UNSENT = [
  ...Object.values(TERMS).flat(),
  ...COMMERCIAL_RESTRICTED_FIELDS,
  ...COMMERCIAL_QUOTATION_FILE_FIELDS,
  'remainingDays',
];

/** The request with the quotation that the client was sent, and with nothing of a later or a first one. */
export function showSentQuotation<Request extends Fields>(request: Request): Request {
  if (!isQuotationSent(request)) return { ...request, ...blank(UNSENT) };
  const offered: Fields = request.sourcePreviousQuotationDocumentInherited ? blank(COPIED_FILE) : {};
  const latest: Fields = getLatestQuotationHistoryEntry(request.quotationHistory) ?? {};
  for (const [field, names] of Object.entries({ ...TERMS, adjustedTitle: ['adminAdjustedTitle'] })) {
    // An older version may not say: then the request does. A file that is null wasn't sent.
    if (field in latest) for (const name of names) offered[name] = latest[field];
  }
  // The days left are counted to the day that administrators have now.
  const hasMoved =
    'targetCompletionDate' in offered &&
    dayOf(offered.targetCompletionDate) !== dayOf(request.targetCompletionDate);
  return { ...request, ...offered, ...(hasMoved && { remainingDays: null }) };
}

/** The quotation file that the client was sent, never the one that is attached to a draft. */
export function findSentQuotationDocument(records: RecordReader, request: Fields & { id: string }) {
  const latest = getLatestQuotationHistoryEntry(request.quotationHistory);
  if (!latest) return null;
  const commercial = records.get(`project_requests/${request.id}/commercial/private`)?.data;
  const documentId = textOrNull(latest.quotationFileId);
  // A package that was copied in since has put another file into the protected record.
  const isProtected =
    documentId !== null && documentId === textOrNull(commercial?.lastSentQuotationDocumentId);
  const file = isProtected ? readProtectedFile(commercial ?? {}) : readVersionFile(latest);
  return file.name || file.url ? { documentId, ...file } : null;
}

function readProtectedFile(commercial: Fields) {
  return {
    name: textOrNull(commercial.quotationDocumentName),
    url: textOrNull(commercial.quotationDocumentUrl),
    storagePath: textOrNull(commercial.quotationDocumentStoragePath),
    updatedAt: commercial.quotationDocumentUpdatedAt ?? null,
  };
}

function readVersionFile(version: QuotationVersionLike) {
  return {
    name: textOrNull(version.quotationFileTitle) ?? textOrNull(version.quotationFileName),
    url: textOrNull(version.quotationFileUrl),
    storagePath: textOrNull(version.quotationFileStoragePath),
    updatedAt: version.sentAt ?? null,
  };
}

function blank(fields: readonly string[]): Fields {
  return Object.fromEntries(fields.map((field) => [field, null]));
}
