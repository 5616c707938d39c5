import type { ConcernStatus } from '@/services/work/concerns/concernRecord';
import type { IconName } from '@/ui/Icon';
import type { AdminTone } from '@/ui/theme/tones';

export const CONCERN_STATUSES = ['open', 'acknowledged', 'resolved'] as const satisfies ConcernStatus[];

export const STATUS_META: Record<ConcernStatus, { label: string; tone: AdminTone; icon: IconName }> = {
  open: { label: 'Open', tone: 'danger', icon: 'alert-triangle' },
  acknowledged: { label: 'Acknowledged', tone: 'warning', icon: 'clock' },
  resolved: { label: 'Resolved', tone: 'success', icon: 'check-circle' },
};

/** Treats older statuses, such as "closed", as "Open". `getConcernBucket` recognises them. */
export function getStatusMeta(status: unknown) {
  return STATUS_META[CONCERN_STATUSES.find((known) => known === status) ?? 'open'];
}
