import type { AdminTone } from '@/ui/admin/adminTones';
import { toStatusWords } from '@/values/statusWords';
import { normalizeWord } from '@/values/text';

interface ReviewStatus {
  label: string;
  tone: AdminTone;
  sentence: string;
}

const AWAITING_ANSWER: ReviewStatus = {
  label: 'Action Needed',
  tone: 'danger',
  sentence: 'Quotation received — review and respond',
};

const STATUSES: Record<string, ReviewStatus> = {
  approved_by_client: { label: 'Approved', tone: 'success', sentence: 'You approved this quote.' },
  client_revision_requested: {
    label: 'Revision Requested',
    tone: 'warning',
    sentence: 'Tavrel will review your requested changes.',
  },
  rejected_by_client: { label: 'Declined', tone: 'danger', sentence: 'You declined this quote.' },
  quotation_sent: AWAITING_ANSWER,
  awaiting_client_approval: AWAITING_ANSWER,
  under_review: {
    label: 'Under Review',
    tone: 'warning',
    sentence: 'This request is currently under review by the Tavrel team.',
  },
  quotation_preparing: {
    label: 'Preparing Quote',
    tone: 'purple',
    sentence: 'Tavrel is preparing the quote details for this request.',
  },
  active: {
    label: 'Active Project',
    tone: 'info',
    sentence: 'This request has moved into active project execution.',
  },
  completed: { label: 'Completed', tone: 'success', sentence: 'This request has been completed.' },
};

/** What a stored status means for a client who reads the quotation. */
export function getReviewStatus(status: string): ReviewStatus {
  const key = normalizeWord(status);
  if (Object.hasOwn(STATUSES, key)) return STATUSES[key]!;
  return {
    label: toStatusWords(status) || 'Unknown',
    tone: 'default',
    sentence: 'Review the details below.',
  };
}

export function isAnswered(status: string): boolean {
  return ['approved_by_client', 'client_revision_requested', 'rejected_by_client'].includes(
    normalizeWord(status),
  );
}
