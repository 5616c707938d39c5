import { toOutputId } from '@/services/commercial/documents/releasedOutputs';
import type { buildBroadcastCopy } from '@/services/communication/broadcasts/broadcastRecords';
import type { Fields, Loosely } from '@/values/recordShape';
import { normalizeText, normalizeWord, textOrNull } from '@/values/text';

// A file that the consultancy issues to a client company. It is stored twice, in the list of a client user and in the
// collection that a company's reads look through, and each copy names the other.

export type ClientDocumentCategory = 'quotation' | 'report' | 'certificate' | 'other';
/** A client never gets to see an "internal_only" one. */
export type ClientDocumentVisibility = 'client_visible' | 'internal_only';
/** Anything but "general" is a released deliverable of that level. */
type ClientDocumentOutputLevel = 'general' | 'project' | 'job' | 'task';
type ClientDocumentPurpose = 'job_report_output' | 'project_milestone_report' | 'final_project_closeout';

export interface ClientDocumentDetails {
  /** The user whose list holds the document. */
  clientUid: string;
  /** The user's own id unless given, for a client who is his own company. */
  companyId?: string | null;
  title: string;
  category: ClientDocumentCategory;
  /** As it was picked. */
  fileName: string;
  description?: string | null;
  /** "issued" unless given. */
  status?: string | null;
  /** Name of the project or service. */
  projectType?: string | null;
  /** A request's code, or the id of a work phase or project. */
  referenceCode?: string | null;
  requestId?: string | null;
  projectId?: string | null;
  jobId?: string | null;
  taskId?: string | null;
  visibility?: ClientDocumentVisibility;
  outputLevel?: ClientDocumentOutputLevel;
  documentPurpose?: ClientDocumentPurpose;
}

/** A document, in `client_documents` and `users/{uid}/client_documents`. */
export type ClientDocument = ReturnType<typeof buildClientDocument>;

// Fields that nothing writes today. Screens still read them, for the older records that have them.
type OlderDocument = Fields<
  | 'name'
  | 'documentName'
  | 'taskTitle'
  | 'reference'
  | 'kind'
  | 'url'
  | 'downloadUrl'
  | 'documentUrl'
  | 'uploadedAt'
  | 'addedAt'
  | 'releasedAt'
  | 'sentAt'
  | 'timestamp'
>;

/** A file that was issued to one client, or the copy of a broadcast's. */
type StoredDocument = Loosely<ClientDocument> &
  Loosely<ReturnType<typeof buildBroadcastCopy>> &
  Fields<'createdAt' | 'updatedAt' | 'legacyNestedDocumentId' | 'mirroredClientDocumentId'> &
  OlderDocument;

declare module '@/records/storedRecords' {
  interface StoredRecords {
    client_documents: StoredDocument;
    'users/client_documents': StoredDocument;
  }
}

/** What both copies hold, besides their times and the id of the other. */
export function buildClientDocument(
  details: ClientDocumentDetails,
  file: { downloadURL: string; storagePath: string },
) {
  return {
    title: normalizeText(details.title),
    companyId: textOrNull(details.companyId) ?? details.clientUid,
    clientId: details.clientUid,
    category: details.category,
    fileName: details.fileName,
    downloadURL: file.downloadURL,
    storagePath: file.storagePath,
    description: normalizeText(details.description),
    status: normalizeText(details.status) || 'issued',
    projectType: normalizeText(details.projectType),
    referenceCode: normalizeText(details.referenceCode),
    requestId: textOrNull(details.requestId),
    projectId: textOrNull(details.projectId),
    jobId: textOrNull(details.jobId),
    taskId: textOrNull(details.taskId),
    visibility: details.visibility ?? 'client_visible',
    outputLevel: details.outputLevel ?? 'general',
    documentPurpose: details.documentPurpose ?? '',
  };
}

/** What administrators upload for a client as such has the level "general", and older documents have none. */
export function isReleasedForWork(outputLevel: unknown): boolean {
  return !['', 'general'].includes(normalizeWord(outputLevel));
}

/** The id under which clients find a released deliverable; null for any other document. */
export function getDocumentOutputId(id: string, outputLevel: unknown): string | null {
  return isReleasedForWork(outputLevel) ? toOutputId('document', id) : null;
}
