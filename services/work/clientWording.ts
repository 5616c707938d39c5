import { normalizeText } from '@/values/text';

/**
 * Tavrel's terms, and the terms that clients see instead. The order matters: a longer phrase must come before a shorter one that it
 * contains.
 */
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
 * Replaces Tavrel's terms in labels and messages with the clients' terms. Don't use it for text that users have typed. It matches
 * only whole words, and is case-sensitive.
 */
export function relabelClientFacingText(value: unknown): string {
  return RULES.reduce(
    (text, { phrase, replacement }) => text.replace(phrase, replacement),
    normalizeText(value),
  );
}
