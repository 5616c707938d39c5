import { AdminStatusBadge } from '@/ui/admin/AdminStatusBadge';

export type StatusPillTone = 'brand' | 'danger' | 'neutral';

/** A status in the tracker, which has colour only for what is under way and for what is wrong. */
export function StatusPill({ label, tone = 'neutral' }: { label: string; tone?: StatusPillTone }) {
  return <AdminStatusBadge label={label} tone={tone === 'neutral' ? 'default' : tone} />;
}
