import type { AdminTone } from '@/ui/theme/tones';
import { toStatusWords } from '@/values/statusWords';

interface StatusMeta {
  /** Defaults to the status in words, such as "Submitted". */
  label?: string;
  tone: AdminTone;
  /** The tile that counts requests with this status. The "Total" tile counts all requests. */
  counted?: 'pending' | 'ready' | 'active';
}

export const READY_FOR_ACTIVATION = 'approved_by_client';

/** The statuses in display order. */
const STATUSES = new Map<string, StatusMeta>([
  ['submitted', { tone: 'purple', counted: 'pending' }],
  ['under_review', { label: 'Under Review', tone: 'purple', counted: 'pending' }],
  [
    'pending_client_confirmation',
    { label: 'Pending Client Confirmation', tone: 'purple', counted: 'pending' },
  ],
  ['quotation_preparing', { label: 'Quotation Preparing', tone: 'purple', counted: 'pending' }],
  ['quotation_sent', { label: 'Quotation Sent', tone: 'info', counted: 'pending' }],
  ['awaiting_client_approval', { label: 'Awaiting Approval', tone: 'info', counted: 'pending' }],
  [READY_FOR_ACTIVATION, { label: 'Ready for Activation', tone: 'success', counted: 'ready' }],
  ['client_revision_requested', { label: 'Revision Requested', tone: 'warning', counted: 'pending' }],
  ['active', { label: 'Live Project', tone: 'brand', counted: 'active' }],
  ['completed', { label: 'Completed', tone: 'success' }],
  ['declined', { label: 'Declined', tone: 'danger' }],
  ['cancelled', { label: 'Cancelled', tone: 'danger' }],
]);

export const WORKFLOW_STATUSES = [...STATUSES.keys()];

export function formatStatusLabel(status: string): string {
  return STATUSES.get(status)?.label ?? toStatusWords(status);
}

export function getStatusTone(status: string): AdminTone {
  return STATUSES.get(status)?.tone ?? 'purple';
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
