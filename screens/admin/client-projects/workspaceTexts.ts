import type { CompanyRow } from '@/company/companyRows';
import { getAdminTaskDate } from '@/screens/admin/shared/clients/projectSummaries';
import { formatTaskDate, formatTaskTime } from '@/services/work/activities/activitySchedule';
import type { JobLike } from '@/services/work/phases/workPhaseRecord';
import { firstText } from '@/values/text';

// The names and dates of work phases and activities, as shown in the workspace's panels.

export const getPhaseTitle = (job: JobLike) => firstText(job.title, 'Untitled Project Task');
export const getActivityTitle = (task: CompanyRow<'project_schedules'>) =>
  firstText(task.title, 'Untitled Activity');

export function describeSchedule(task: CompanyRow<'project_schedules'>): string {
  const date = getAdminTaskDate(task);
  return `${formatTaskDate(date)} - ${formatTaskTime(task.scheduledTime, date)}`;
}
