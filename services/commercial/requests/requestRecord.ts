import {
  type QuotationDecision,
  type QuotationDocumentMeta,
  type QuotationVersion,
  SUPPORT_FILES,
} from '@/services/commercial/quotations/quotationRecord';
import { RECURRENCE_SETTINGS, RECURRING_CYCLE_TRACKING } from '@/services/commercial/renewals/recurrence';
import { type Loosely, readEntries, readNumber, type RecordOf, type Fields } from '@/values/recordShape';
import { toLocalDay } from '@/values/storedTimes';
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
  /** As the user's device names it. */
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
  documentName: textOrNull,
  title: textOrNull,
  url: textOrNull,
  downloadUrl: textOrNull,
  documentUrl: textOrNull,
  type: textOrNull,
  documentType: textOrNull,
  category: textOrNull,
  visibility: textOrNull,
};

export type RequestDocument = RecordOf<typeof REQUEST_DOCUMENT>;

/** A service request, in `project_requests`. Each rule reads the few fields that it needs; nothing reads one whole. */
interface ProjectRequest extends RecordOf<
  typeof SUPPORT_FILES & typeof RECURRENCE_SETTINGS & typeof RECURRING_CYCLE_TRACKING
> {
  id: string;

  // Whose it is and who made it.
  /** "REQ-20260305-4821". Two requests of one day can share it. */
  requestCode: string;
  companyId: string;
  clientId: string | null;
  clientEmail: string;
  clientName: string;
  companyName: string;
  createdByUid: string | null;
  /** "client" or "admin". */
  createdByRole: string;
  /** As stored: `getRequestOrigin` says what counts. */
  requestOrigin: string;
  adminInitiated: boolean;
  /** "client_app" or "admin_app". */
  source: string;

  // What is asked for. `getRequestTypeDisplayLabel` names the service.
  projectType: string;
  /** Always written like `projectType`. */
  requestType: string;
  customRequestType: string | null;
  customRequestDescription: string | null;
  requestTypeWasCustom: boolean;
  category: string | null;
  title: string;
  description: string;
  /** The title that the client sees instead of his own. */
  adminAdjustedTitle: string;
  /** Why the consultancy proposes this. */
  recurringReason: string;
  documents: RequestDocument[];

  // Times. The labels are the same days, written out.
  startDate: Date | null;
  endDate: Date | null;
  preferredStartDateLabel: string;
  preferredEndDateLabel: string;
  /** At noon of the agreed day. */
  targetCompletionDate: Date | null;
  /** Days to the target at the last save. Not updated as they pass. */
  remainingDays: number | null;
  estimatedDuration: string;
  createdAt: Date | null;
  updatedAt: Date | null;
  completedAt: Date | null;

  // State.
  /** As stored: lists show `getRequestDisplayStatus`. */
  status: string;
  /** Copy of the project's status once there is a project. */
  linkedProjectStatus: string | null;
  progress: number;
  /** Whether the client may still change what he asked for. Null where nobody has decided. */
  isClientEditable: boolean | null;
  adminNotes: string;

  // The client's answer to a request that the consultancy proposed (`getClientRequestAcceptanceStatus`).
  clientRequestAcceptanceStatus: string;
  clientRequestAcceptedAt: Date | null;
  clientRequestDeclinedAt: Date | null;
  clientRequestRevisionRequestedAt: Date | null;
  clientRequestDecisionBy: string | null;
  clientRequestDecisionReason: string | null;

  // The package as administrators have it now. What the client was offered stands in the history.
  adminScopeSummary: string;
  /** Always written like `adminScopeSummary`. */
  adminAdjustedScope: string;
  adminExecutionPlan: string;
  /** Always written like `adminExecutionPlan`. */
  adminAdjustedPlan: string;
  changeSummary: string;
  whyChanged: string;
  hasReasonForChangesPromptAnswer: boolean;
  shouldShowReasonForChanges: boolean;
  /** Digits with at most one decimal point. */
  quotationAmount: string | null;
  /** Written like `quotationAmount`; older requests have only this one. */
  estimatedCost: string | null;
  quotationCurrency: string;

  // What was sent.
  /** Empty, "sent", "accepted", "revision_requested" or "declined"; older requests also say "rejected". */
  quotationStatus: string;
  quotationSentAt: Date | null;
  lastQuotationSentAt: Date | null;
  quotationSendCount: number;
  quotationHistory: QuotationVersion[];
  lastSentQuotationDocumentId: string | null;
  lastSentQuotationSignature: string;
  // Pointers of older requests. New ones are kept where only administrators read them.
  quotationDocumentName: string | null;
  quotationDocumentUrl: string | null;
  quotationDocumentStoragePath: string | null;
  /** The file that was sent. The server adds it to what a client of full access reads; it isn't stored. */
  __protectedQuotationDocument: QuotationDocumentMeta | null;

  // A package taken over from an earlier request or project.
  copiedFromPreviousAt: Date | null;
  copiedFromPreviousBy: string | null;
  copiedFromPreviousMode: string | null;
  sourcePreviousQuotationDocumentInherited: boolean;
  sourcePreviousQuotationDocumentName: string | null;

  // The client's answer to the quotation. `readQuotationDecision` reads it, also from the older fields below.
  quotationDecision: QuotationDecision | null;
  /** "accepted", "revision_requested" or "rejected". */
  clientDecision: string | null;
  clientDecisionReason: string | null;
  clientQuotationDecisionReason: string | null;
  clientDecisionAt: Date | null;
  clientQuotationDecisionAt: Date | null;
  clientApprovalNote: string | null;
  clientRevisionReason: string | null;
  clientDeclineReason: string | null;
  /** Stays when a new version is sent. */
  approvedAt: Date | null;

  // The project made from the request.
  convertedToProject: boolean;
  projectId: string;
  linkedProjectId: string;
  convertedToProjectAt: Date | null;
  activatedAt: Date | null;
  activatedBy: string | null;

  // The earlier request or project from which the client or an administrator started this one.
  createdFromPrevious: boolean;
  sourcePreviousRequestId: string | null;
  sourcePreviousProjectId: string | null;
  sourcePreviousTitle: string | null;
  /** "request" or "project". */
  sourcePreviousType: string | null;
  /** "admin" or "client". Only on older requests; for others it is whoever made them. */
  sourcePreviousCreatedBy: string | null;

  // Only on older requests.
  submittedAt: Date | null;
  lastUpdatedAt: Date | null;
  projectStatus: string | null;
  liveProject: boolean;
  isLiveProject: boolean;
  requestTitle: string | null;
  duration: string | null;
  timeline: string | null;
  estimatedValue: string | null;
  manualStatusOverride: string | null;
}

/** A request as its rules take it: as stored, whole or in part. */
export type ProjectRequestLike = Loosely<ProjectRequest>;

/** Fields that nothing writes today. Screens still read them, for the older records that have them. */
type OlderRequest = Fields<
  | 'submittedByName'
  | 'userName'
  | 'customerName'
  | 'serviceTitle'
  | 'serviceName'
  | 'serviceType'
  | 'requestStatus'
  | 'workflowStatus'
  | 'requestDate'
  | 'timestamp'
>;

declare module '@/records/storedRecords' {
  interface StoredRecords {
    project_requests: ProjectRequestLike & OlderRequest;
  }
}

/** The only way to a request's files: clients write the list, and a colleague's page must stand whatever is in it. */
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

/** How a request begins that an administrator opens: the client may change nothing of it. */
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
  const day = toLocalDay(new Date()).replaceAll('-', '');
  const number = Math.floor(1000 + Math.random() * 9000);
  return `REQ-${day}-${number}`;
}

/** The code to show; older requests without one are named after their id. */
export function getRequestCodeLabel(request: Pick<ProjectRequestLike, 'id' | 'requestCode'>): string {
  return normalizeText(request.requestCode) || `REQ-${normalizeText(request.id).slice(0, 6).toUpperCase()}`;
}
