import { isCommercialCategory, type ShownCategory } from '@/services/commercial/documents/shownCategory';
import { inferFileType } from '@/values/fileNames';
import { toDate } from '@/values/storedTimes';

/** Used only to choose a label. Who may see an item is decided when the list is built. */
type ClientDocumentVisibility = 'full_access_only' | 'restricted_allowed' | 'company';

export type ClientDocumentSource =
  | 'task'
  | 'job'
  | 'project'
  | 'request'
  | 'broadcast'
  | 'company'
  | 'document';

/**
 * A file in a client's list of files. `category` and `visibility` can differ from the stored values, because they are derived from
 * several fields, such as the title.
 */
export interface ClientDocumentItem {
  id: string;
  /** The id of the stored document, for links from notices and other pages. Null for files that aren't stored as documents. */
  recordId: string | null;
  title: string;
  description: string;
  category: ShownCategory;
  fileName: string;
  fileUrl: string;
  fileType: string | null;
  uploadedAt: Date | null;
  releasedAt: Date | null;
  sentAt: Date | null;
  requestId: string | null;
  requestTitle: string | null;
  projectId: string | null;
  projectTitle: string | null;
  jobId: string | null;
  jobTitle: string | null;
  taskId: string | null;
  taskTitle: string | null;
  visibility: ClientDocumentVisibility;
  source: ClientDocumentSource;
  isOutput: boolean;
  isCommercial: boolean;
  relatedBroadcastId: string | null;
  status: string | null;
  sourceCollection: string;
  /** The time of the last change in milliseconds, or 0 if it is unknown. Of several duplicates, the newest is kept. */
  sortTime: number;
}

type Essentials = 'id' | 'title' | 'category' | 'fileName' | 'fileUrl' | 'source' | 'sourceCollection';

/** Completes an item with defaults for the fields that its record doesn't have. */
export function toDocumentItem(
  known: Pick<ClientDocumentItem, Essentials> & Partial<ClientDocumentItem>,
): ClientDocumentItem {
  return {
    recordId: null,
    description: '',
    fileType: inferFileType(known.fileName),
    uploadedAt: null,
    releasedAt: null,
    sentAt: null,
    requestId: null,
    requestTitle: null,
    projectId: null,
    projectTitle: null,
    jobId: null,
    jobTitle: null,
    taskId: null,
    taskTitle: null,
    visibility: isCommercialCategory(known.category) ? 'full_access_only' : 'restricted_allowed',
    isOutput: false,
    isCommercial: known.category === 'quotation',
    relatedBroadcastId: null,
    status: null,
    sortTime: 0,
    ...known,
  };
}

export function isDeliverableCategory(category: ShownCategory): boolean {
  return category === 'report' || category === 'certificate' || category === 'completion_file';
}

export function getSortTime(record: {
  updatedAt?: unknown;
  releasedAt?: unknown;
  sentAt?: unknown;
  createdAt?: unknown;
}): number {
  return toDate(record.updatedAt || record.releasedAt || record.sentAt || record.createdAt)?.getTime() ?? 0;
}

/** The date shown with a file. Clients see their files sorted by this date. */
export function getDocumentDate({ releasedAt, sentAt, uploadedAt }: ClientDocumentItem): Date | null {
  return releasedAt ?? sentAt ?? uploadedAt;
}
