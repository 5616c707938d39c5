import type { HubActivity } from '@/screens/admin/projects/projectsHubData';
import { getExecutionStatusLabel, getTaskExecutionStatus } from '@/services/work/activities/activityRecord';
import { formatTaskDate, getTaskPrimaryDate } from '@/services/work/activities/activitySchedule';
import { firstText } from '@/values/text';

export function describeActivity({ row }: HubActivity) {
  return {
    title: firstText(row.title, 'Untitled Activity'),
    plan: `${formatTaskDate(getTaskPrimaryDate(row))} - ${getExecutionStatusLabel(getTaskExecutionStatus(row))}`,
  };
}
