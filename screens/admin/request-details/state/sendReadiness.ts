import { explainMarkedApprovalLock, UNTIL_REOPENED } from '@/screens/admin/request-details/state/lockTexts';
import type { DraftFlags, WorkflowFlags } from '@/screens/admin/request-details/state/workspaceFlags';
import { formatCount } from '@/values/counts';

type Flags = WorkflowFlags & DraftFlags;

export interface QuotationSendReadiness {
  canSendQuotation: boolean;
  sendMode: 'first_send' | 'resend_revision' | 'none';
  /** Why the quotation can't be sent. Empty when it can. */
  sendBlockReason: string;
}

const HOW_TO_CHANGE =
  'Update the quotation document, commercial terms, scope, execution plan, or change summary before resending.';

const REVIEW_LOCK = 'Client review lock is active. Use Unlock to Revise before resending the quotation.';

export function findSendReadiness(flags: Flags): QuotationSendReadiness {
  const isClosed = flags.isLiveProject || flags.isCancelled || flags.isLockedAfterApproval;
  const sendBlockReason = findClosure(flags) || findGap(flags) || findResendObstacle(flags);
  return {
    canSendQuotation: sendBlockReason === '',
    sendMode: isClosed ? 'none' : flags.quotationAlreadySent ? 'resend_revision' : 'first_send',
    sendBlockReason,
  };
}

function findClosure(flags: Flags): string {
  const { isLiveProject, isCancelled, isLockedAfterApproval, isAdminProposal } = flags;
  if (isLiveProject) return 'Historical only. This request has already been converted into a live project.';
  if (isCancelled) {
    return `This request is cancelled. Quotation sending is disabled ${UNTIL_REOPENED}.`;
  }
  if (!isLockedAfterApproval) return '';
  if (flags.isApprovedByAdmin) return explainMarkedApprovalLock(flags);
  // Once the approved terms have changed, the request can't be activated until the quotation has been sent again.
  if (flags.haveApprovedTermsChanged) return REVIEW_LOCK;
  const approval = isAdminProposal
    ? 'Locked after acceptance. The client has already accepted this Proposal & Quotation package'
    : 'Locked after approval. The client has already approved this quotation';
  return flags.isActivationAvailable ? `${approval} and activation is now available.` : `${approval}.`;
}

function findGap({ readiness, isAdminProposal }: Flags): string {
  if (!readiness.documentReady) {
    const document = isAdminProposal ? 'the proposal & quotation document' : 'a quotation document';
    return `Upload ${document} first. Uploading only updates the internal document until you press Send/Resend.`;
  }
  if (readiness.isComplete) return '';
  const part = isAdminProposal ? 'Commercial & Timeline' : 'the commercial checklist';
  return `Complete ${part} first. Missing: ${readiness.missingFields.join(', ')}.`;
}

function findResendObstacle(flags: Flags): string {
  const { clientDecisionAllowsRevision, cooldownMinutesRemaining: minutes } = flags;
  if (!flags.quotationAlreadySent) return '';
  if (flags.changes.hasMeaningfulChange) {
    return flags.isRevisionModeActive || clientDecisionAllowsRevision ? '' : REVIEW_LOCK;
  }
  if (clientDecisionAllowsRevision) {
    const answer = flags.decisionState.status === 'declined' ? 'declined the quotation' : 'asked for changes';
    return `The client ${answer}, and nothing has been changed since.`;
  }
  // The cooldown alone never prevents sending. It only changes this text.
  return minutes > 0
    ? `Send cooldown is active for about ${formatCount(minutes, 'more minute')}. ${HOW_TO_CHANGE}`
    : `No quotation changes detected. ${HOW_TO_CHANGE}`;
}
