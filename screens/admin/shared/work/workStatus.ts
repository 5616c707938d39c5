import type { ProjectLike } from '@/services/commercial/projects/projectRecord';
import { getOperationalStatusLabel } from '@/services/work/statusLabels';
import type { AdminTone } from '@/ui/theme/tones';
import { lookUp } from '@/values/lookUp';
import { getRemainingDaysLabel } from '@/values/shownDates';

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

/** How far away a project's target is, or how the project stands once no day counts any more. */
export function describeTimeline(
  days: number | null,
  { targetCompletionDate }: ProjectLike,
  status: string,
): string {
  const standing = targetCompletionDate ? describeWorkStatus(status).label : 'No target date';
  return getRemainingDaysLabel(days, 'remaining') || standing;
}
