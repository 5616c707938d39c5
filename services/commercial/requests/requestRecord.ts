import {
  readQuotationDecisionMap,
  readQuotationDocumentMeta,
  readQuotationVersions,
  SUPPORT_FILES,
} from '@/services/commercial/quotations/quotationRecord';
import { RECURRENCE_SETTINGS, RECURRING_CYCLE_TRACKING } from '@/services/commercial/renewals/recurrence';
import {
  type Loosely,
  readEntries,
  readNumber,
  readRecordShape,
  readTime,
  type RecordOf,
} from '@/services/recordShape';
import { normalizeText, textOrNull } from '@/values/text';

// A request is the spine of the commercial side: raised by a client or proposed to him, quoted, answered, and in the
// end a live project.

export type RequestStatus =
  | 'submitted'
  | 'quotation_preparing'
  | 'under_review'
  | 'pending_client_confirmation'
  | 'quotation_sent'
  | 'awaiting_client_approval'
  | 'approved_by_client'
  | 'client_revision_requested'
  | 'rejected_by_client'
  | 'declined'
  | 'converted_to_project'
  | 'active'
  | 'completed'
  | 'cancelled';

export type RequestOrigin = 'client_created' | 'admin_created';

const REQUEST_ATTACHMENT = {
  /** As the user's device gave it. */
  name: normalizeText,
  /** Where the file was picked, on the device that sent it. */
  uri: normalizeText,
  mimeType: normalizeText,
  size: (value: unknown) => readNumber(value) ?? 0,
  /** Always written like `fileUrl`; readers take either. */
  downloadURL: normalizeText,
  fileUrl: normalizeText,
  storagePath: normalizeText,
};

/** A file in a request's list `documents`. */
export type RequestAttachment = RecordOf<typeof REQUEST_ATTACHMENT>;

const REQUEST_DOCUMENT = {
  ...REQUEST_ATTACHMENT,
  // Older lists also hold files that the consultancy sent, described by these.
  fileName: textOrNull,
  title: textOrNull,
  url: textOrNull,
  type: textOrNull,
  documentType: textOrNull,
  category: textOrNull,
};

export type RequestDocument = RecordOf<typeof REQUEST_DOCUMENT>;

const PROJECT_REQUEST = {
  id: normalizeText,

  // Whose it is and who made it.
  /** "REQ-20260305-4821". Two requests of one day can share it. */
  requestCode: normalizeText,
  companyId: normalizeText,
  clientId: textOrNull,
  clientEmail: normalizeText,
  clientName: normalizeText,
  companyName: normalizeText,
  createdByUid: textOrNull,
  /** "client" or "admin". */
  createdByRole: normalizeText,
  /** As stored: `getRequestOrigin` says what counts. */
  requestOrigin: normalizeText,
  adminInitiated: (value: unknown) => value === true,
  /** "client_app" or "admin_app". */
  source: normalizeText,

  // What is asked for. `getRequestTypeDisplayLabel` names the service.
  projectType: normalizeText,
  /** Always written like `projectType`. */
  requestType: normalizeText,
  customRequestType: textOrNull,
  customRequestDescription: textOrNull,
  requestTypeWasCustom: Boolean,
  category: textOrNull,
  title: normalizeText,
  description: normalizeText,
  /** The title that the client sees instead of his own. */
  adminAdjustedTitle: normalizeText,
  /** Why the consultancy proposes this. */
  recurringReason: normalizeText,
  documents: readRequestDocuments,

  // Times. The labels are the same days, written out.
  startDate: readTime,
  endDate: readTime,
  preferredStartDateLabel: normalizeText,
  preferredEndDateLabel: normalizeText,
  /** At noon of the agreed day. */
  targetCompletionDate: readTime,
  /** Days to the target when it was saved; nobody counts on. */
  remainingDays: readNumber,
  estimatedDuration: normalizeText,
  createdAt: readTime,
  updatedAt: readTime,
  completedAt: readTime,

  // State.
  /** As stored: lists show `getRequestDisplayStatus`. */
  status: normalizeText,
  /** Copy of the project's status once there is a project. */
  linkedProjectStatus: textOrNull,
  progress: (value: unknown) => readNumber(value) ?? 0,
  /** Whether the client may still change what he asked for. Null where nobody ever said. */
  isClientEditable: (value: unknown) => (typeof value === 'boolean' ? value : null),
  adminNotes: normalizeText,

  // The client's answer to a request that the consultancy proposed (`getClientRequestAcceptanceStatus`).
  clientRequestAcceptanceStatus: normalizeText,
  clientRequestAcceptedAt: readTime,
  clientRequestDeclinedAt: readTime,
  clientRequestRevisionRequestedAt: readTime,
  clientRequestDecisionBy: textOrNull,
  clientRequestDecisionReason: textOrNull,

  // The package as administrators have it now. What the client was offered stands in the history.
  adminScopeSummary: normalizeText,
  /** Always written like `adminScopeSummary`. */
  adminAdjustedScope: normalizeText,
  adminExecutionPlan: normalizeText,
  /** Always written like `adminExecutionPlan`. */
  adminAdjustedPlan: normalizeText,
  ...SUPPORT_FILES,
  changeSummary: normalizeText,
  whyChanged: normalizeText,
  hasReasonForChangesPromptAnswer: Boolean,
  shouldShowReasonForChanges: Boolean,
  /** Digits with at most one decimal point. */
  quotationAmount: textOrNull,
  /** Written like `quotationAmount`; older requests have only this one. */
  estimatedCost: textOrNull,
  quotationCurrency: (value: unknown) => normalizeText(value) || 'NGN',

  // What was sent.
  /** A `QuotationStatus`; older requests also say "rejected". */
  quotationStatus: normalizeText,
  quotationSentAt: readTime,
  lastQuotationSentAt: readTime,
  quotationSendCount: (value: unknown) => readNumber(value) ?? 0,
  quotationHistory: readQuotationVersions,
  lastSentQuotationDocumentId: textOrNull,
  lastSentQuotationSignature: normalizeText,
  // Pointers of older requests. New ones are kept where only administrators read them.
  quotationDocumentName: textOrNull,
  quotationDocumentUrl: textOrNull,
  quotationDocumentStoragePath: textOrNull,
  /** The file that was sent. The server adds it to what a client of full access reads; it isn't stored. */
  __protectedQuotationDocument: readQuotationDocumentMeta,

  // A package taken over from an earlier request or project.
  copiedFromPreviousAt: readTime,
  copiedFromPreviousBy: textOrNull,
  copiedFromPreviousMode: textOrNull,
  sourcePreviousQuotationDocumentInherited: Boolean,
  sourcePreviousQuotationDocumentName: textOrNull,

  // The client's answer to the quotation. `readQuotationDecision` reads it, also from the older fields below.
  quotationDecision: readQuotationDecisionMap,
  /** "accepted", "revision_requested" or "rejected". */
  clientDecision: textOrNull,
  clientDecisionReason: textOrNull,
  clientQuotationDecisionReason: textOrNull,
  clientDecisionAt: readTime,
  clientQuotationDecisionAt: readTime,
  clientApprovalNote: textOrNull,
  clientRevisionReason: textOrNull,
  clientDeclineReason: textOrNull,
  /** Stays when a new version is sent. */
  approvedAt: readTime,

  // The project made from the request.
  convertedToProject: Boolean,
  projectId: normalizeText,
  linkedProjectId: normalizeText,
  convertedToProjectAt: readTime,
  activatedAt: readTime,
  activatedBy: textOrNull,

  ...RECURRENCE_SETTINGS,
  ...RECURRING_CYCLE_TRACKING,

  // The earlier request or project from which the client or an administrator started this one.
  createdFromPrevious: Boolean,
  sourcePreviousRequestId: textOrNull,
  sourcePreviousProjectId: textOrNull,
  sourcePreviousTitle: textOrNull,
  /** "request" or "project". */
  sourcePreviousType: textOrNull,

  // Only on older requests.
  submittedAt: readTime,
  lastUpdatedAt: readTime,
  projectStatus: textOrNull,
  liveProject: Boolean,
  isLiveProject: Boolean,
  requestTitle: textOrNull,
  duration: textOrNull,
  timeline: textOrNull,
  estimatedValue: textOrNull,
  manualStatusOverride: textOrNull,
};

/** A service request, in `project_requests`. */
export type ProjectRequest = RecordOf<typeof PROJECT_REQUEST>;

/** A request as its rules take it: read or as stored, whole or in part. */
export type ProjectRequestLike = Loosely<ProjectRequest>;

export function normalizeProjectRequest(row: object): ProjectRequest {
  return readRecordShape(PROJECT_REQUEST, row);
}

export function readRequestDocuments(value: unknown): RequestDocument[] {
  return readEntries(REQUEST_DOCUMENT)(value);
}

/** How every request begins: nobody has quoted anything. */
export const UNQUOTED_REQUEST = {
  progress: 0,
  quotationCurrency: 'NGN',
  quotationAmount: '',
  remainingDays: null,
  quotationStatus: '',
} satisfies ProjectRequestLike;

/** How a request begins that an administrator opens: nothing of it is the client's to change. */
export const NEW_ADMIN_REQUEST = {
  source: 'admin_app',
  documents: [],
  isClientEditable: false,
  ...UNQUOTED_REQUEST,
  convertedToProject: false,
} satisfies ProjectRequestLike;

/** Scope and plan under both of their names. */
export function toScopeAndPlanFields(scope: unknown, plan: unknown) {
  const [scopeSummary, executionPlan] = [normalizeText(scope), normalizeText(plan)];
  return {
    adminScopeSummary: scopeSummary,
    adminAdjustedScope: scopeSummary,
    adminExecutionPlan: executionPlan,
    adminAdjustedPlan: executionPlan,
  };
}

/** The code by which people name a request, from today's date: "REQ-20260305-4821". */
export function generateRequestCode(): string {
  const today = new Date();
  const month = String(today.getMonth() + 1).padStart(2, '0');
  const day = String(today.getDate()).padStart(2, '0');
  const number = Math.floor(1000 + Math.random() * 9000);
  return `REQ-${today.getFullYear()}${month}${day}-${number}`;
}

/** The code to show; older requests without one are named after their id. */
export function getRequestCodeLabel(request: Pick<ProjectRequestLike, 'id' | 'requestCode'>): string {
  return normalizeText(request.requestCode) || `REQ-${normalizeText(request.id).slice(0, 6).toUpperCase()}`;
}
