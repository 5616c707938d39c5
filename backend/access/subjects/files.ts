import { adminMay } from '@/backend/access/administrators';
import {
  findClient,
  findPerson,
  hasFullAccess,
  isActiveClient,
  isActiveMemberOf,
  isAdmin,
  isSelf,
  isStaff,
} from '@/backend/access/callers';
import { namesFile } from '@/backend/access/mentions';
import { isActiveOwner } from '@/backend/access/ownership';
import type { FileContext, FileRules, FileRuleTable, RuleContext, UploadFacts } from '@/backend/access/rules';
import type { Fields } from '@/backend/records';
import { isAllowedUpload } from '@/records/files/uploadPolicy';
import { isOpenForClient } from '@/services/commercial/requests/requestStatus';
import { readFields, readStoredEntries } from '@/values/recordShape';

export const UPLOAD_RULES: FileRuleTable = {
  // Others read these files by their download address.
  'collaboration-attachments/{uploaderId}/{scope}/{name}': {
    read: isUploader,
    upload: (context, file) => isUploader(context) && isActive(context) && isDocument(file),
  },

  'request-attachments/{clientId}/{requestCode}/{name}': {
    read: (context) =>
      adminMay.requestFiles.get(context) ||
      (isOwnFolder(context) && (hasFullAccess(context) || !isOffered(context))),
    upload: (context, file) =>
      (adminMay.requestFiles.write(context) || mayAttach(context)) && isDocument(file),
    delete: (context) => adminMay.requestFiles.write(context) || (mayAttach(context) && !isHandedIn(context)),
  },
  // Whoever has left his company keeps his profile, and its photo.
  'profile-pictures/{uid}/{name}': {
    read: isOwnProfile,
    upload: (context, file) => isOwnProfile(context) && isAllowedUpload('profile_image', file),
  },

  'quotation-documents/{requestId}/{name}': issuedBy(adminMay.quotationFiles.write),
  'client-documents/{clientUid}/{name}': issuedBy(adminMay.clientFiles.write),
  'operational-job-reports/{jobId}/{name}': issuedBy(adminMay.reportFiles.write),
  'operational-project-reports/{projectId}/{name}': issuedBy(adminMay.reportFiles.write),
  'broadcasts/{name}': {
    read: adminMay.broadcasts.write,
    upload: (context, file) =>
      adminMay.broadcasts.write(context) && isAllowedUpload('broadcast_document', file),
    delete: adminMay.broadcasts.write,
  },
};

/** Everybody else opens these files by their download address. */
function issuedBy(mayIssue: (context: RuleContext) => boolean): FileRules {
  return {
    read: mayIssue,
    upload: (context, file) => mayIssue(context) && isDocument(file),
    delete: mayIssue,
  };
}

/** Administrators also answer in the name of all: those files lie under the word "admin". */
function isUploader(context: RuleContext): boolean {
  const { uploaderId } = context.ids;
  return isSelf(context, uploaderId) || (uploaderId === 'admin' && adminMay.sharedAttachments.write(context));
}

function isOwnProfile(context: RuleContext): boolean {
  const { uid } = context.ids;
  return isSelf(context, uid) && Boolean(findPerson(context.records, uid));
}

function isActive(context: RuleContext): boolean {
  return isAdmin(context) || isStaff(context) || isActiveClient(context);
}

function mayAttach(context: FileContext): boolean {
  return isOwnFolder(context) && !isOffered(context);
}

/**
 * The files are stored before the request is, under the id of whoever raises it; colleagues may add to them later. Once he is
 * no client any more, only the requests of the folder say whose it is.
 */
function isOwnFolder(context: FileContext): boolean {
  const { clientId } = context.ids;
  const companyId = findPerson(context.records, clientId)?.companyId;
  if (companyId || isActiveMemberOf(context, clientId))
    return isActiveMemberOf(context, companyId || clientId);
  const requests = findRequestsOfFolder(context);
  return requests.length > 0 && requests.every((request) => isActiveOwner(context, request));
}

/** The consultancy's scope and plan lie in the same folder. What was offered stays as it is. */
function isOffered(context: FileContext): boolean {
  return findRequestsOfFolder(context)
    .flatMap((request) => [request, ...readStoredEntries(request.quotationHistory).map(readFields)])
    .some((offer) =>
      [offer.scopeSummaryFileStoragePath, offer.executionPlanFileStoragePath].includes(context.path),
    );
}

/** What the consultancy works from stays too, also where a later request of the company has taken the file over. */
function isHandedIn(context: FileContext): boolean {
  const { path, records } = context;
  const ofCompany = records.list('project_requests', { companyId: findClient(context)?.companyId });
  return [...findRequestsOfFolder(context), ...ofCompany.map(({ data }) => data)]
    .filter((request) => !isOpenForClient(request))
    .some((request) => namesFile(request.documents, path));
}

/** A folder is named after its request's code, or after its id. */
function findRequestsOfFolder({ records, ids }: FileContext): Fields[] {
  const request = records.get(`project_requests/${ids.requestCode}`);
  const requests = records.list('project_requests', { requestCode: ids.requestCode });
  return [...requests, ...(request ? [request] : [])].map(({ data }) => data);
}

function isDocument(file: UploadFacts): boolean {
  return isAllowedUpload('collaboration_attachment', file);
}
