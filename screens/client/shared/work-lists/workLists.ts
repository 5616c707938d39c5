import type { Row } from '@/records/storedRecords';
import type { ClientExperienceData } from '@/screens/client/shared/experience/experienceData';
import { getProjectTitle } from '@/services/commercial/projects/projectRecord';
import { indexWorkstreams, type Workstream } from '@/services/commercial/projects/workstreams';
import { getTaskPrimaryDate } from '@/services/work/activities/activitySchedule';
import { deriveOperationalTaskStatus, type OperationalTaskStatus } from '@/services/work/statusDerivation';
import { groupBy } from '@/values/groupBy';
import { sortNewestFirst } from '@/values/listOrder';
import { toDateKey } from '@/values/storedTimes';
import { normalizeText } from '@/values/text';

export interface ListedActivity {
  task: Row<'project_schedules'>;
  status: OperationalTaskStatus;
  projectTitle: string;
  workstream: Workstream;
}

/** Adds the derived status, the project's title and the workstream to each activity. Keeps the given order. */
export function toListedActivities({
  projects,
  tasks,
}: Pick<ClientExperienceData, 'projects' | 'tasks'>): ListedActivity[] {
  const titles = new Map(projects.map((project) => [project.id, getProjectTitle(project)]));
  const workstreamOf = indexWorkstreams(projects);
  return tasks.map((task) => ({
    task,
    status: deriveOperationalTaskStatus(task),
    projectTitle: titles.get(normalizeText(task.projectId)) ?? 'Project',
    workstream: workstreamOf(task),
  }));
}

/**
 * Groups the company's activities into the lists that clients see. The lists are in planned order unless stated otherwise.
 * Activities in review or correction aren't in any list.
 */
export function listActivities({
  today,
  ...work
}: Pick<ClientExperienceData, 'projects' | 'tasks' | 'today'>) {
  const byStatus = groupBy(toListedActivities(work), ({ status }) => status);
  const withStatus = (status: OperationalTaskStatus) => byStatus.get(status) ?? [];
  const scheduled = withStatus('scheduled');
  const isToday = ({ task }: ListedActivity) => toDateKey(getTaskPrimaryDate(task)) === today;
  return {
    /** Late activities first, then activities in progress. */
    needsAttention: [...withStatus('overdue'), ...withStatus('in_progress')],
    scheduled,
    today: scheduled.filter(isToday),
    comingUp: scheduled.filter((activity) => !isToday(activity)),
    /** Most recently completed first. */
    completed: sortNewestFirst(
      withStatus('completed'),
      ({ task }) => task.completedAt || getTaskPrimaryDate(task),
    ),
  };
}
