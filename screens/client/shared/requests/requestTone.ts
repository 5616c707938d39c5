import type { AdminTone } from '@/ui/theme/tones';
import { lookUp } from '@/values/lookUp';

const TONES: Record<string, AdminTone> = {
  under_review: 'warning',
  client_revision_requested: 'warning',
  quotation_preparing: 'purple',
  pending_client_confirmation: 'danger',
  quotation_sent: 'danger',
  awaiting_client_approval: 'danger',
  declined: 'danger',
  approved_by_client: 'success',
  completed: 'success',
  active: 'info',
  cancelled: 'default',
};

/** Returns the badge's colour for a request's display status. Each page has its own labels for these statuses. */
export function getRequestTone(status: string): AdminTone {
  const key = status.toLowerCase();
  return lookUp(TONES, key) ?? 'brand';
}
