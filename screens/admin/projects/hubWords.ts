import type { HubActivity } from '@/screens/admin/projects/projectsHubData';
import { getExecutionStatusLabel, getTaskExecutionStatus } from '@/services/work/activities/activityRecord';
import { formatTaskDate, getTaskPrimaryDate } from '@/services/work/activities/activitySchedule';
import type { AdminTone } from '@/ui/theme/tones';
import { firstText } from '@/values/text';

/** Statuses that only wait, for their day or for a report, have no tone. */
const TONES: Record<string, AdminTone> = {
  completed: 'success',
  overdue: 'danger',
  correction_open: 'warning',
  in_review: 'warning',
  in_progress: 'brand',
  active: 'brand',
};

export function getHubTone(status: string): AdminTone {
  return TONES[status] ?? 'default';
}

export function describeActivity({ row }: HubActivity) {
  return {
    title: firstText(row.title, 'Untitled Activity'),
    plan: `${formatTaskDate(getTaskPrimaryDate(row))} - ${getExecutionStatusLabel(getTaskExecutionStatus(row))}`,
  };
}
