import { getOperationalStatusLabel } from '@/services/work/statusLabels';
import type { AdminTone } from '@/ui/theme/tones';
import { lookUp } from '@/values/lookUp';

/** Statuses that only wait, for their day or for a report, have no tone. */
const TONES: Record<string, AdminTone> = {
  completed: 'success',
  overdue: 'danger',
  correction_open: 'warning',
  in_review: 'warning',
  in_progress: 'brand',
  active: 'brand',
};

/** How administrators read the derived status of an activity, a work phase or a project, on every page. */
export function describeWorkStatus(status: string): { label: string; tone: AdminTone } {
  return { label: getOperationalStatusLabel(status), tone: lookUp(TONES, status) ?? 'default' };
}
