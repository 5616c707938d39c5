import { AdminStatusBadge } from '@/ui/admin/AdminStatusBadge';

export type StatusPillTone = 'brand' | 'danger' | 'neutral';

/** A status in the tracker. Only work that is under way or has a problem is coloured. */
export function StatusPill({ label, tone = 'neutral' }: { label: string; tone?: StatusPillTone }) {
  return <AdminStatusBadge label={label} tone={tone === 'neutral' ? 'default' : tone} />;
}
