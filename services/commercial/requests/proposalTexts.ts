import {
  deriveActiveQuotationDecisionState,
  getActivationPromise,
  type QuotationDecisionState,
} from '@/services/commercial/quotations/decisionState';
import { isLegacyAcceptedProposalMissingCommercialPackage } from '@/services/commercial/quotations/proposalPackage';
import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import {
  getClientRequestAcceptanceStatus,
  isAdminCreatedRequest,
} from '@/services/commercial/requests/requestStatus';

// How a request that the consultancy proposed is described, to administrators and clients alike.

export function getRequestProposalLabel(request: ProjectRequestLike): string {
  if (!isAdminCreatedRequest(request)) return 'Client-created request';
  const { status, latestVersion } = deriveActiveQuotationDecisionState(request);
  const acceptance = getClientRequestAcceptanceStatus(request);
  if (status === 'live_project') return 'Proposal & Quotation - Live Project';
  if (status === 'approved' || acceptance === 'accepted') return 'Proposal & Quotation - Accepted';
  if (acceptance === 'declined') return 'Proposed by Tavrel - Declined';
  if (acceptance === 'revision_requested') return 'Proposed by Tavrel - Revision Requested';
  return latestVersion ? 'Proposal & Quotation Sent' : 'Proposal Preparation';
}

const MESSAGES: Partial<Record<QuotationDecisionState['status'], string>> = {
  live_project:
    'This proposal has been converted to a live project. Details are kept as historical reference.',
  declined: 'The client declined the latest Proposal & Quotation package. Update it and resend when ready.',
  revision_requested:
    'The client requested changes to the latest Proposal & Quotation package. Update it and resend when ready.',
};

export function getRequestProposalStatusMessage(
  request: ProjectRequestLike,
  { haveApprovedTermsChanged = false } = {},
): string {
  if (!isAdminCreatedRequest(request)) return 'This request was submitted by the client.';
  if (isLegacyAcceptedProposalMissingCommercialPackage(request)) {
    return 'This older proposal was accepted before commercial terms were completed. Complete and send a valid Proposal & Quotation before activation.';
  }
  const { status, latestVersion } = deriveActiveQuotationDecisionState(request);
  if (status === 'approved') {
    return `Client accepted the proposal and commercial terms.${getActivationPromise(haveApprovedTermsChanged)}`;
  }
  const message = MESSAGES[status];
  if (message) return message;
  if (latestVersion) return 'Proposal & Quotation sent. Waiting for client decision.';
  const acceptance = getClientRequestAcceptanceStatus(request);
  if (acceptance === 'declined') {
    return 'The client declined this proposed request. It is not a live project and should not move into quotation approval.';
  }
  if (acceptance === 'revision_requested') {
    return 'The client requested changes to this proposed request before it can move into quotation workflow.';
  }
  return 'Complete Commercial & Timeline before sending to the client.';
}
