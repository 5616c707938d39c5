import { toStatusWords } from '@/values/statusWords';

/** A pale background and a text colour that can be read on it. */
const TONES = {
  violet: { pale: '#F5F3FF', ink: '#6F54C8' },
  blue: { pale: '#EEF3FF', ink: '#3B5CCC' },
  green: { pale: '#E6F4EA', ink: '#237B4B' },
  amber: { pale: '#FFF4E5', ink: '#9A5B00' },
  teal: { pale: '#E8F7F6', ink: '#0B6B73' },
  olive: { pale: '#EEF6D6', ink: '#567014' },
  red: { pale: '#FDEAEA', ink: '#B54747' },
};

interface StatusMeta {
  /** The status itself in plain words unless given. */
  label?: string;
  tone: keyof typeof TONES;
  /** The tile that counts these requests. "Total" counts them all. */
  counted?: 'pending' | 'ready' | 'active';
}

export const READY = 'approved_by_client';

/** The statuses in the order of their chips. */
const STATUSES = new Map<string, StatusMeta>([
  ['submitted', { tone: 'violet', counted: 'pending' }],
  ['under_review', { label: 'Under Review', tone: 'violet', counted: 'pending' }],
  [
    'pending_client_confirmation',
    { label: 'Pending Client Confirmation', tone: 'violet', counted: 'pending' },
  ],
  ['quotation_preparing', { label: 'Quotation Preparing', tone: 'violet', counted: 'pending' }],
  ['quotation_sent', { label: 'Quotation Sent', tone: 'blue', counted: 'pending' }],
  ['awaiting_client_approval', { label: 'Awaiting Approval', tone: 'blue', counted: 'pending' }],
  [READY, { label: 'Ready for Activation', tone: 'green', counted: 'ready' }],
  ['client_revision_requested', { label: 'Revision Requested', tone: 'amber', counted: 'pending' }],
  ['active', { label: 'Live Project', tone: 'teal', counted: 'active' }],
  ['completed', { label: 'Completed', tone: 'olive' }],
  ['declined', { label: 'Declined', tone: 'red' }],
  ['cancelled', { label: 'Cancelled', tone: 'red' }],
]);

export const WORKFLOW_STATUSES = [...STATUSES.keys()];

export function formatStatusLabel(status: string): string {
  return STATUSES.get(status)?.label ?? toStatusWords(status);
}

/** In the dark theme the two colours change places. */
export function getStatusColors(status: string, isDark: boolean) {
  const { pale, ink } = TONES[STATUSES.get(status)?.tone ?? 'violet'];
  return isDark ? { bg: `${ink}66`, border: ink, text: pale } : { bg: pale, border: ink, text: ink };
}

export function countStatuses(statuses: readonly string[]) {
  const count = (tile: StatusMeta['counted']) =>
    statuses.filter((status) => STATUSES.get(status)?.counted === tile).length;
  return {
    total: statuses.length,
    pending: count('pending'),
    ready: count('ready'),
    active: count('active'),
  };
}
