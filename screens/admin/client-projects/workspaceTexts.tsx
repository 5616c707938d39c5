import type { CompanyRow } from '@/company/companyRows';
import {
  getAdminProjectStatus,
  getAdminTaskDate,
  isProjectLive,
} from '@/screens/admin/shared/clients/projectSummaries';
import type { ProjectLike } from '@/services/commercial/projects/projectRecord';
import { formatTaskDate, formatTaskTime } from '@/services/work/activities/activitySchedule';
import type { JobLike } from '@/services/work/phases/workPhaseRecord';
import { getOperationalStatusLabel } from '@/services/work/statusLabels';
import { AdminStatusBadge } from '@/ui/admin/AdminStatusBadge';
import { toStatusWords } from '@/values/statusWords';
import { firstText } from '@/values/text';

// How the workspace's panels name work and its state.

export const nameJob = (job: JobLike) => firstText(job.title, 'Untitled Project Task');
export const nameActivity = (task: CompanyRow<'project_schedules'>) =>
  firstText(task.title, 'Untitled Activity');

export function describeSchedule(task: CompanyRow<'project_schedules'>): string {
  const date = getAdminTaskDate(task);
  return `${formatTaskDate(date)} - ${formatTaskTime(task.scheduledTime, date)}`;
}

export function ProjectPill({ project }: { project: ProjectLike }) {
  return <Pill label={toStatusWords(isProjectLive(project) ? 'active' : getAdminProjectStatus(project))} />;
}

/** For the derived status of a work phase or an activity. */
export function StatusPill({ status }: { status: string }) {
  return <Pill label={getOperationalStatusLabel(status, 'admin')} />;
}

function Pill({ label }: { label: string }) {
  const isGoing = /complete|progress|active|current/i.test(label);
  const isLate = /overdue|delayed/i.test(label);
  return <AdminStatusBadge label={label} tone={isLate ? 'danger' : isGoing ? 'brand' : 'default'} />;
}
