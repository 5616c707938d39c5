import { lookUp } from '@/values/lookUp';

/** What the page of a request says about its state. */
export interface StatusTexts {
  /** In a word or two. */
  label: string;
  sentence: string;
}

const QUOTE_READY = { label: 'Action Needed', sentence: 'Your quote is ready for review.' };

const TEXTS: Record<string, StatusTexts> = {
  under_review: { label: 'Under Review', sentence: 'Tavrel is currently reviewing this request.' },
  pending_client_confirmation: {
    label: 'Action Needed',
    sentence: 'Tavrel updated the request and needs your confirmation.',
  },
  quotation_preparing: { label: 'Preparing Quote', sentence: 'Your quote is being prepared.' },
  quotation_sent: QUOTE_READY,
  awaiting_client_approval: QUOTE_READY,
  approved_by_client: { label: 'Approved', sentence: 'You approved this quote.' },
  active: { label: 'Active Project', sentence: 'This service is now active.' },
  completed: { label: 'Completed', sentence: 'This request has been completed.' },
  client_revision_requested: {
    label: 'Changes Requested',
    sentence: 'You asked Tavrel to update this quote.',
  },
  declined: { label: 'Declined', sentence: 'You declined this quote.' },
  cancelled: { label: 'Cancelled', sentence: 'This request has been cancelled.' },
};

const SENT = { label: 'Sent', sentence: 'This request has been submitted and can still be edited.' };

/** Keyed by the display status. */
export function getStatusTexts(status: string): StatusTexts {
  const key = status.toLowerCase();
  return lookUp(TEXTS, key) ?? SENT;
}
