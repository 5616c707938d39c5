import type { QuotationReviewRecord } from '@/screens/client/quotation-review/quotationReviewData';
import {
  type QuotationAnswerWording,
  useQuotationAnswer,
} from '@/screens/client/shared/answers/useQuotationAnswer';
import type { CompanyViewer } from '@/screens/client/shared/company/useCompanyLoad';
import { openRequestsTab } from '@/screens/client/shared/requests/openRequestsTab';
import { getProposalPackageReadiness } from '@/services/commercial/quotations/proposalPackage';
import type { QuotationDecisionStatus } from '@/services/commercial/quotations/quotationRecord';
import { getRequestDisplayStatus, isAdminCreatedRequest } from '@/services/commercial/requests/requestStatus';
import { type AlertText, notifyAlert } from '@/ui/dialogs/dialogs';
import type { Loaded } from '@/ui/loading/useLoad';

const COMMON: Pick<QuotationAnswerWording, 'examples' | 'failed'> = {
  examples: {
    revision_requested: 'Example: Please adjust the timeline or include the extra site coverage.',
    declined: 'Example: We are not proceeding with this quote at this time.',
  },
  failed: ['Action Failed', 'We could not save your decision right now. Please try again.'],
};

const QUOTATION: QuotationAnswerWording = {
  ...COMMON,
  approval: {
    title: 'Confirm Quote Acceptance',
    message: 'Enter your account password to approve this quote. A reason is not required.',
    confirmLabel: 'Approve Quote',
  },
  recorded: {
    revision_requested: [
      'Revision Requested',
      'Your revision request has been recorded. The admin team can now review and update the quote.',
    ],
    declined: ['Quote Declined', 'Your decision has been recorded. This quote is now marked as declined.'],
  },
};

const PROPOSAL: QuotationAnswerWording = {
  ...COMMON,
  approval: {
    title: 'Confirm Proposal Acceptance',
    message: 'Enter your account password to accept this Proposal & Quote package. A reason is not required.',
    confirmLabel: 'Accept Proposal',
  },
  recorded: {
    revision_requested: [
      'Revision Requested',
      'Your revision request has been recorded. Tavrel can now update the Proposal & Quote package.',
    ],
    declined: [
      'Proposal Declined',
      'Your decision has been recorded. This Proposal & Quote package is now marked as declined.',
    ],
  },
};

export const PACKAGE_NOT_READY: AlertText = [
  'Proposal not ready',
  'Tavrel has not sent a complete proposal package yet.',
];

export interface ReviewAnswerOptions extends Pick<Loaded<QuotationReviewRecord>, 'change' | 'reload'> {
  quotation: QuotationReviewRecord;
  viewer: CompanyViewer;
}

/** Handles the client's answer to a quotation on the review page. */
export function useReviewAnswer({ quotation, viewer, change, reload }: ReviewAnswerOptions) {
  const isProposal = isAdminCreatedRequest(quotation);
  const { isComplete, hasSentVersion } = getProposalPackageReadiness(quotation, { mode: 'sent' });
  const isReady = !isProposal || (isComplete && hasSentVersion);

  const answering = useQuotationAnswer({
    request: quotation,
    shownVersion: quotation.quotationHistory.at(-1) ?? null,
    viewer,
    wording: isProposal ? PROPOSAL : QUOTATION,
    onStored: (fields) =>
      void change((shown) => {
        const answered = { ...shown, ...fields };
        return { ...answered, status: getRequestDisplayStatus(answered) };
      }),
    onOutdated: () => void reload(),
    onLeave: openRequestsTab,
  });

  function start(answer: QuotationDecisionStatus) {
    if (isReady) answering.start(answer);
    else notifyAlert(...PACKAGE_NOT_READY);
  }

  return { ...answering, start, isReady };
}
