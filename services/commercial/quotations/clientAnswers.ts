import { serverTimestamp } from 'firebase/firestore';
import { toQuotationDecisionFields } from '@/services/commercial/quotations/quotationDecisions';
import type { QuotationAnswer } from '@/services/commercial/quotations/quotationVersions';
import { textOrNull } from '@/values/text';

// What a request stores when the client answers, and when a new quotation makes room for a new answer.

export type ProposalAnswer = 'accepted' | 'revision_requested' | 'declined';

const PROPOSAL_ANSWERS: Record<ProposalAnswer, { status: string; time: string }> = {
  accepted: { status: 'under_review', time: 'clientRequestAcceptedAt' },
  revision_requested: { status: 'client_revision_requested', time: 'clientRequestRevisionRequestedAt' },
  declined: { status: 'declined', time: 'clientRequestDeclinedAt' },
};

export function buildQuotationDecisionUpdate(answer: QuotationAnswer) {
  const now = serverTimestamp();
  return { ...toQuotationDecisionFields(answer, now), updatedAt: now };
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
