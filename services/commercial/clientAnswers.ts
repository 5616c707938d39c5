import { serverTimestamp } from 'firebase/firestore';
import type { QuotationAnswer } from '@/services/commercial/quotationVersions';
import type { QuotationDecisionStatus } from '@/services/commercial/requestRecord';
import { textOrNull } from '@/session/text';

// What a request stores when the client answers, and when a new quotation makes room for a new answer.

export type ProposalAnswer = 'accepted' | 'revision_requested' | 'declined';

const QUOTATION_ANSWERS: Record<
  QuotationDecisionStatus,
  { status: string; quotationStatus: string; clientDecision: string }
> = {
  approved: { status: 'approved_by_client', quotationStatus: 'accepted', clientDecision: 'accepted' },
  revision_requested: {
    status: 'client_revision_requested',
    quotationStatus: 'revision_requested',
    clientDecision: 'revision_requested',
  },
  declined: { status: 'rejected_by_client', quotationStatus: 'declined', clientDecision: 'rejected' },
};

const PROPOSAL_ANSWERS: Record<ProposalAnswer, { status: string; time: string }> = {
  accepted: { status: 'under_review', time: 'clientRequestAcceptedAt' },
  revision_requested: { status: 'client_revision_requested', time: 'clientRequestRevisionRequestedAt' },
  declined: { status: 'declined', time: 'clientRequestDeclinedAt' },
};

/** The answer to a quotation, in the present form and in the one that older readers know. */
export function buildQuotationDecisionUpdate(answer: QuotationAnswer) {
  const { status } = answer;
  if (!Object.hasOwn(QUOTATION_ANSWERS, status)) throw new Error(`Unknown quotation decision: ${status}`);
  const now = serverTimestamp();
  const reason = textOrNull(answer.reason);
  const note = textOrNull(answer.note);
  return {
    ...QUOTATION_ANSWERS[status],
    clientDecisionReason: reason,
    clientQuotationDecisionReason: reason,
    clientDecisionAt: now,
    clientQuotationDecisionAt: now,
    approvedAt: status === 'approved' ? now : null,
    clientApprovalNote: status === 'approved' ? note : null,
    clientRevisionReason: status === 'revision_requested' ? reason : null,
    clientDeclineReason: status === 'declined' ? reason : null,
    quotationDecision: {
      status,
      reason,
      note,
      decidedAt: now,
      decidedBy: textOrNull(answer.decidedBy),
      decidedByName: textOrNull(answer.decidedByName),
    },
    updatedAt: now,
  };
}

/** Null for a blank note: there is nothing to write. */
export function buildApprovalNoteUpdate(note: unknown) {
  const clientApprovalNote = textOrNull(note);
  return (
    clientApprovalNote && {
      clientApprovalNote,
      'quotationDecision.note': clientApprovalNote,
      updatedAt: serverTimestamp(),
    }
  );
}

/** A new version awaits an answer of its own. `approvedAt` stays. */
export function buildSendRevisedQuotationResetUpdate() {
  return {
    clientDecision: null,
    clientDecisionAt: null,
    clientDecisionReason: null,
    clientQuotationDecisionAt: null,
    clientQuotationDecisionReason: null,
    clientApprovalNote: null,
    clientRevisionReason: null,
    clientDeclineReason: null,
    quotationDecision: null,
  };
}

/** The answer to a request that the consultancy proposed. */
export function getClientRequestProposalDecisionUpdate(
  answer: ProposalAnswer,
  uid: unknown,
  reason: unknown,
) {
  const known = Object.hasOwn(PROPOSAL_ANSWERS, answer) ? answer : 'declined';
  const { status, time } = PROPOSAL_ANSWERS[known];
  return {
    clientRequestAcceptanceStatus: known,
    clientRequestAcceptedAt: null,
    clientRequestDeclinedAt: null,
    clientRequestRevisionRequestedAt: null,
    [time]: serverTimestamp(),
    clientRequestDecisionBy: textOrNull(uid),
    clientRequestDecisionReason: textOrNull(reason),
    status,
    isClientEditable: false,
    updatedAt: serverTimestamp(),
  };
}
