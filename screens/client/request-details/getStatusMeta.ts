/** What the page of a request says about its state. */
export interface RequestStatusMeta {
  label: string;
  /** In a sentence. */
  line: string;
}

const QUOTE_READY = { label: 'Action Needed', line: 'Your quote is ready for review.' };

const STATUS_META: Record<string, RequestStatusMeta> = {
  under_review: { label: 'Under Review', line: 'Tavrel is currently reviewing this request.' },
  pending_client_confirmation: {
    label: 'Action Needed',
    line: 'Tavrel updated the request and needs your confirmation.',
  },
  quotation_preparing: { label: 'Preparing Quote', line: 'Your quote is being prepared.' },
  quotation_sent: QUOTE_READY,
  awaiting_client_approval: QUOTE_READY,
  approved_by_client: { label: 'Approved', line: 'You approved this quote.' },
  active: { label: 'Active Project', line: 'This service is now active.' },
  completed: { label: 'Completed', line: 'This request has been completed.' },
  client_revision_requested: {
    label: 'Changes Requested',
    line: 'You asked Tavrel to update this quote.',
  },
  declined: { label: 'Declined', line: 'You declined this quote.' },
  cancelled: { label: 'Cancelled', line: 'This request has been cancelled.' },
};

const SENT = { label: 'Sent', line: 'This request has been submitted and can still be edited.' };

/** By the display status. */
export function getStatusMeta(status: string): RequestStatusMeta {
  const key = status.toLowerCase();
  return Object.hasOwn(STATUS_META, key) ? STATUS_META[key]! : SENT;
}
