import {
  findClient,
  findPerson,
  isActiveMember,
  isAdmin,
  isFullAccessMember,
  isSelf,
} from '@/backend/access/callers';
import { mayIssueFiles } from '@/backend/access/documents';
import type { FileContext, FileRules, FileRuleTable, RuleContext, UploadFacts } from '@/backend/access/rules';
import { isAllowedUpload } from '@/session/files/uploadPolicy';

/** Clients open these by their download address. */
const ISSUED_FILES: FileRules = {
  read: isAdmin,
  upload: (context, file) => mayIssueFiles(context) && isDocument(file),
  delete: mayIssueFiles,
};

export const UPLOAD_RULES: FileRuleTable = {
  // Others read these files by their download address.
  'collaboration-attachments/{uploaderId}/{scope}/{name}': {
    read: isUploader,
    upload: (context, file) => isUploader(context) && isDocument(file),
  },

  'request-attachments/{clientId}/{requestCode}/{name}': {
    read: (context) =>
      isAdmin(context) || (isColleague(context) && (seesOffers(context) || !isOffered(context))),
    upload: (context, file) => mayChangeAttachment(context) && isDocument(file),
    delete: mayChangeAttachment,
  },
  'quotation-documents/{requestId}/{name}': ISSUED_FILES,
  'client-documents/{clientUid}/{name}': ISSUED_FILES,
  'operational-job-reports/{jobId}/{name}': ISSUED_FILES,
  'operational-project-reports/{projectId}/{name}': ISSUED_FILES,
};

/** Administrators also answer in the name of all: those files lie under the word "admin". */
function isUploader(context: RuleContext): boolean {
  const { uploaderId } = context.ids;
  return isSelf(context, uploaderId) || (uploaderId === 'admin' && isAdmin(context));
}

function mayChangeAttachment(context: FileContext): boolean {
  return mayIssueFiles(context) || (isColleague(context) && !isOffered(context));
}

/** The files are stored before the request is, under the id of whoever raises it; colleagues may add to them later. */
function isColleague(context: RuleContext): boolean {
  const { clientId } = context.ids;
  return isActiveMember(context, findPerson(context.records, clientId)?.companyId ?? clientId);
}

function seesOffers(context: RuleContext): boolean {
  return isFullAccessMember(context, findClient(context)?.companyId);
}

/** The consultancy's scope and plan lie in the same folder. What was offered stays as it is. */
function isOffered({ path, records, ids }: FileContext): boolean {
  const request = records.get(`project_requests/${ids.requestCode}`);
  const requests = [
    ...records.list('project_requests', { requestCode: ids.requestCode }),
    ...(request ? [request] : []),
  ];
  return requests
    .flatMap(({ data }) => [data, ...(Array.isArray(data.quotationHistory) ? data.quotationHistory : [])])
    .some((offer) => [offer.scopeSummaryFileStoragePath, offer.executionPlanFileStoragePath].includes(path));
}

function isDocument(file: UploadFacts): boolean {
  return isAllowedUpload('collaboration_attachment', file);
}
