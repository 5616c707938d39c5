import { serverTimestamp } from 'firebase/firestore';
import { isQuotationSent } from '@/services/commercial/quotations/decisionState';
import {
  buildQuotationHistoryEntry,
  type QuotationOffer,
  toCommercialFields,
  toRequestFields,
} from '@/services/commercial/quotations/quotationOffer';
import {
  type QuotationVersion,
  type QuotationVersionLike,
  readQuotationVersions,
} from '@/services/commercial/quotations/quotationRecord';
import {
  applyApprovalNoteToLatestApprovedQuotationHistory,
  applyQuotationDecisionToLatestHistory,
  getLatestQuotationHistoryEntry,
  getNextQuotationHistoryVersionNumber,
  getSentMillis,
  isApprovedVersion,
  type QuotationAnswer,
  sortQuotationHistoryChronologically,
} from '@/services/commercial/quotations/quotationVersions';
import {
  buildApprovalNoteUpdate,
  buildQuotationDecisionUpdate,
  buildSendRevisedQuotationResetUpdate,
  readQuotationDecision,
} from '@/services/commercial/quotations/storedAnswers';
import {
  changeStoredRequest,
  type RequestChange,
  RequestChangedError,
  requestReference,
} from '@/services/commercial/requests/changeStoredRequest';
import { mergeRequestCommercial } from '@/services/commercial/requests/requestCommercial';
import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import {
  getRequestDisplayStatus,
  isAdminCreatedRequest,
  isAwaitingQuotationAnswer,
  UNANSWERED_PROPOSAL,
} from '@/services/commercial/requests/requestStatus';
import { type Mark, markIn, REPEATABLE } from '@/session/marks';
import { normalizeText, normalizeWord, textOrNull } from '@/values/text';

// Sends quotations and stores the clients' answers. The history says what was offered and what the client answered, so no
// screen writes back its own copy of it: each step checks what is stored, and changes that.

/** Stores the client's answer to the version that he was shown, and returns the new history. */
export async function answerQuotation({
  requestId,
  shownVersion,
  answer,
  endsEditing = false,
  isSecondTry = false,
}: {
  requestId: string;
  shownVersion: QuotationVersionLike | null;
  answer: QuotationAnswer;
  /** Whether the client may no longer change what he asked for. */
  endsEditing?: boolean;
  /** The first try failed, but may have stored the answer all the same. Then that one counts. */
  isSecondTry?: boolean;
}): Promise<QuotationVersion[]> {
  return changeStoredRequest(requestId, (request) => {
    const mark = answerMark(requestId, shownVersion, answer);
    if (isSecondTry && mark.isIn(request)) {
      return { fields: null, result: readQuotationVersions(request.quotationHistory), mark };
    }
    const decision = readQuotationDecision(request);
    if (normalizeText(request.status) && !isAwaitingQuotationAnswer(request.status)) {
      throw new RequestChangedError(decision ? 'answered' : 'not_awaiting');
    }
    if (identify(getLatestQuotationHistoryEntry(request.quotationHistory)) !== identify(shownVersion)) {
      throw new RequestChangedError('newer_version');
    }
    const history = applyQuotationDecisionToLatestHistory(request.quotationHistory, answer);
    return {
      fields: buildQuotationDecisionUpdate(answer, history, endsEditing),
      result: readQuotationVersions(history),
      mark,
    };
  });
}

/** The answer stays on its version when a newer one is sent. Older requests have no versions, and carry it themselves. */
function answerMark(requestId: string, version: QuotationVersionLike | null, answer: QuotationAnswer): Mark {
  return markIn(requestReference(requestId), (request) => {
    const answered = findVersion(request, version);
    const stored = answered
      ? { status: answered.clientDecisionStatus, decidedBy: answered.clientDecisionBy }
      : readQuotationDecision(request);
    return stored?.status === answer.status && textOrNull(stored.decidedBy) === textOrNull(answer.decidedBy);
  });
}

/**
 * Stores the client's note on his approval, and returns the new history. When a newer version has been sent since, the
 * note goes to the one that he approved.
 */
export async function addApprovalNote(requestId: string, note: string): Promise<QuotationVersion[]> {
  return changeStoredRequest(requestId, (request) => {
    const stored = sortQuotationHistoryChronologically(request.quotationHistory);
    const isApproved = readQuotationDecision(request)?.status === 'approved';
    if (!isApproved && !stored.some(isApprovedVersion)) throw new RequestChangedError('newer_version');
    const history = applyApprovalNoteToLatestApprovedQuotationHistory(stored, note);
    return {
      fields: {
        ...(isApproved && buildApprovalNoteUpdate(note)),
        ...(history.length > 0 && { quotationHistory: history }),
      },
      result: readQuotationVersions(history),
      mark: REPEATABLE,
    };
  });
}

/** What the workspace stores with a quotation, besides the terms. */
export interface SendDetails {
  adminNotes: string;
  /** Days to the target date. */
  remainingDays: number | null;
  hasReasonForChangesPromptAnswer: boolean;
  shouldShowReasonForChanges: boolean;
  lastSentQuotationSignature: string;
}

/** Sends a quotation to the client, the first or a new version, and returns that version. */
export async function sendQuotation({
  requestId,
  shownRequest,
  offer,
  details,
}: {
  requestId: string;
  /** The request as the administrator saw it. */
  shownRequest: ProjectRequestLike;
  offer: QuotationOffer;
  details: SendDetails;
}): Promise<QuotationVersion> {
  return changeStoredRequest(requestId, (request, transaction) => {
    const change = findChange(shownRequest, request);
    if (change) throw new RequestChangedError(change);

    const sendCount = Number(request.quotationSendCount) || 0;
    const isResend = sendCount > 0 || isQuotationSent(request);
    const decision = isResend ? readQuotationDecision(request) : null;
    const stored = sortQuotationHistoryChronologically(request.quotationHistory);
    const history = decision ? applyQuotationDecisionToLatestHistory(stored, decision) : stored;
    // The version with the latest time counts, and the clock of an earlier sender may have been ahead.
    const sentAt = new Date(Math.max(Date.now(), ...history.map((version) => getSentMillis(version) + 1)));
    const version = buildQuotationHistoryEntry(offer, getNextQuotationHistoryVersionNumber(history), sentAt);

    mergeRequestCommercial(transaction, requestId, {
      ...toCommercialFields(offer),
      quotationDocumentUpdatedAt: serverTimestamp(),
    });
    return {
      fields: {
        ...details,
        ...toRequestFields(offer),
        status: 'quotation_sent',
        quotationStatus: 'sent',
        ...(isAdminCreatedRequest(request) && UNANSWERED_PROPOSAL),
        ...(isResend && buildSendRevisedQuotationResetUpdate()),
        quotationSentAt: serverTimestamp(),
        lastQuotationSentAt: serverTimestamp(),
        quotationSendCount: sendCount + 1,
        lastSentQuotationDocumentId: offer.document?.id ?? null,
        quotationHistory: [...history, version],
        isClientEditable: false,
      },
      result: readQuotationVersions([version])[0]!,
      mark: markIn(
        requestReference(requestId),
        (sent) => findVersion(sent, version)?.sentBy === version.sentBy,
      ),
    };
  });
}

/** What has happened to the quotation between two copies of a request. */
function findChange(shown: ProjectRequestLike, stored: ProjectRequestLike): RequestChange | null {
  const marks: [RequestChange, (request: ProjectRequestLike) => unknown][] = [
    ['project_linked', (request) => normalizeText(request.projectId)],
    [
      'cancelled',
      (request) => getRequestDisplayStatus(request.status, request.linkedProjectStatus) === 'cancelled',
    ],
    ['newer_version', (request) => identify(getLatestQuotationHistoryEntry(request.quotationHistory))],
    [
      'answered',
      (request) => {
        const latest = getLatestQuotationHistoryEntry(request.quotationHistory);
        return [normalizeWord(latest?.clientDecisionStatus), readQuotationDecision(request)?.status].join();
      },
    ],
  ];
  return marks.find(([, read]) => read(shown) !== read(stored))?.[0] ?? null;
}

function findVersion(request: ProjectRequestLike, version: QuotationVersionLike | null) {
  return sortQuotationHistoryChronologically(request.quotationHistory).find(
    (stored) => identify(stored) === identify(version),
  );
}

/** A key for a version. Those without an id are told apart by when they were sent. */
function identify(version: QuotationVersionLike | null): string {
  return version ? normalizeText(version.versionId) || String(getSentMillis(version)) : '';
}
