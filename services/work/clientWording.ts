import { isAwaitingQuotationAnswer } from '@/services/commercial/requests/requestStatus';
import { lookUp } from '@/values/lookUp';
import { normalizeText, normalizeWord } from '@/values/text';

// The consultancy and its clients use different words: clients read "issue" for a concern and "scheduled work" for a
// task.

/** In this order: a longer phrase comes before the shorter one in it. */
const WORDING: [phrase: string, replacement: string][] = [
  ['Quotation History', 'Quote Updates'],
  ['quotation history', 'quote updates'],
  ['Quotations', 'Quotes'],
  ['quotations', 'quotes'],
  ['Quotation', 'Quote'],
  ['quotation', 'quote'],
  ['Awaiting Client Decision', 'Waiting for your approval'],
  ['awaiting client decision', 'waiting for your approval'],
  ['Client Decision', 'Your Response'],
  ['client decision', 'your response'],
  ['Approved by Client', 'Approved by you'],
  ['approved by client', 'approved by you'],
  ['Declined by Client', 'Declined by you'],
  ['declined by client', 'declined by you'],
  ['Revision Requested', 'Changes requested'],
  ['revision requested', 'changes requested'],
  ['Request Revision', 'Ask for changes'],
  ['request revision', 'ask for changes'],
  ['Converted to Project', 'Project Started'],
  ['converted to project', 'project started'],
  ['Live Project', 'Active Project'],
  ['live project', 'active project'],
  ['Workflow', 'Progress'],
  ['workflow', 'progress'],
  ['Admin Response', 'Tavrel Response'],
  ['admin response', 'Tavrel response'],
  ['Raise Concern', 'Report an Issue'],
  ['raise concern', 'report an issue'],
  ['Report a Concern', 'Report an Issue'],
  ['report a concern', 'report an issue'],
  ['Submit Concern', 'Send Issue'],
  ['submit concern', 'send issue'],
  ['Concern Details', 'Issue Details'],
  ['concern details', 'issue details'],
  ['Concern Update', 'Issue Update'],
  ['concern update', 'issue update'],
  ['Concerns', 'Issues'],
  ['concerns', 'issues'],
  ['Concern', 'Issue'],
  ['concern', 'issue'],
  ['Documents & Deliverables', 'Files & Reports'],
  ['Documents', 'Files & Reports'],
  ['documents', 'files'],
  ['Deliverables', 'Reports & Files'],
  ['deliverables', 'reports and files'],
  ['Broadcasts', 'Company Updates'],
  ['broadcasts', 'company updates'],
  ['Broadcast', 'Company Update'],
  ['broadcast', 'company update'],
  ['Project Tasks', 'Work Phases'],
  ['project tasks', 'work phases'],
  ['Project Task', 'Work Phase'],
  ['project task', 'work phase'],
  ['Job updated', 'A work phase was updated'],
  ['Task updated', 'A work activity was updated'],
  ['Task', 'Scheduled Work'],
  ['task', 'scheduled work'],
  ['Outputs', 'Files'],
  ['outputs', 'files'],
  ['Output', 'File'],
  ['output', 'file'],
];

const RULES = WORDING.map(([phrase, replacement]) => ({
  phrase: new RegExp(`\\b${phrase}\\b`, 'g'),
  replacement,
}));

/**
 * Puts a text into the client's words. Only whole words are replaced, and only when they are written exactly as here.
 */
export function relabelClientFacingText(value: unknown): string {
  return RULES.reduce(
    (text, { phrase, replacement }) => text.replace(phrase, replacement),
    normalizeText(value),
  );
}

const REQUEST_STATUS_LABELS: Record<string, string> = {
  active: 'Active Project',
  converted_to_project: 'Project Started',
  approved_by_client: 'Approved',
  approved: 'Approved',
  client_revision_requested: 'Changes Requested',
  revision_requested: 'Changes Requested',
  declined: 'Declined',
  quotation_sent: 'Action Needed',
  awaiting_client_approval: 'Action Needed',
  pending_client_confirmation: 'Action Needed',
  submitted: 'Sent',
  under_review: 'Under Review',
  quotation_preparing: 'Preparing Quote',
  in_progress: 'Ongoing',
  completed: 'Done',
  overdue: 'Delayed',
  cancelled: 'Cancelled',
};

const REQUEST_PROGRESS_LABELS: Record<string, string> = {
  active: 'This service is now active.',
  converted_to_project: 'Your project has started.',
  approved_by_client: 'You approved this quote.',
  client_revision_requested: 'You asked Tavrel to update this quote.',
  revision_requested: 'You asked Tavrel to update this quote.',
  declined: 'You declined this quote.',
  quotation_sent: 'Your quote is ready for review.',
  awaiting_client_approval: 'Your quote is ready for review.',
  submitted: 'Sent',
  under_review: 'Tavrel is reviewing it',
  pending_client_confirmation: 'Tavrel updated this request and needs your confirmation.',
};

/** A short word for a request's display status. */
export function getClientRequestStatusLabel(status: unknown): string {
  return findLabel(REQUEST_STATUS_LABELS, status) ?? 'Sent';
}

/** One line on how far a request is. */
export function getClientRequestProgressLabel(status: unknown): string {
  return findLabel(REQUEST_PROGRESS_LABELS, status) ?? getClientRequestStatusLabel(status);
}

/** The button of a request's card. */
export function getClientRequestCtaLabel(status: unknown): string {
  return isAwaitingQuotationAnswer(status) ? 'Review Quote' : 'View details';
}

function findLabel(labels: Record<string, string>, status: unknown): string | undefined {
  return lookUp(labels, normalizeWord(status));
}
