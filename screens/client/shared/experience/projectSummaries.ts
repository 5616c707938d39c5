import { sortJobsByOrder, sortTasksBySchedule } from '@/services/work/planOrder';
import {
  deriveWorkStatuses,
  type OperationalJobStatus,
  type OperationalTaskStatus,
} from '@/services/work/statusDerivation';
import type { Row } from '@/session/reads';
import { toPercent } from '@/values/counts';
import { groupBy } from '@/values/groupBy';
import { normalizeText } from '@/values/text';

/** How far one project has come. */
export interface ClientProjectSummary {
  /** With the derived status in `projectStatus`; `status` is the stored one. */
  project: Row;
  /** In their order, as stored. */
  jobs: Row[];
  /** In the order of their plan. */
  tasks: Row[];
  completedTasks: number;
  /** In progress, in review or being corrected. */
  currentTasks: number;
  overdueTasks: number;
  scheduledTasks: number;
  progressPercent: number;
  /** That of the next activity, else the first one that is open; with its derived status. */
  currentJob: (Row & { status: OperationalJobStatus }) | null;
  /** The most pressing one of those that are overdue, in progress or scheduled. */
  nextTask: Row | null;
}

/** The most pressing first. An activity with another status waits for nobody in the field. */
const PRESSING: readonly OperationalTaskStatus[] = ['overdue', 'in_progress', 'scheduled'];

export function buildClientProjectSummaries(work: {
  projects: readonly Row[];
  jobsByProject: ReadonlyMap<string, readonly Row[]>;
  tasks: readonly Row[];
}): ClientProjectSummary[] {
  const tasksByProject = groupBy(work.tasks, (task) => normalizeText(task.projectId));
  return work.projects.map((project) =>
    summarize(
      project,
      sortJobsByOrder(work.jobsByProject.get(project.id) ?? []),
      sortTasksBySchedule(tasksByProject.get(project.id) ?? []),
    ),
  );
}

function summarize(project: Row, jobs: Row[], tasks: Row[]): ClientProjectSummary {
  const statuses = deriveWorkStatuses({ projects: [project], jobs, tasks });
  const byStatus = groupBy(tasks, ({ id }) => statuses.tasks.get(id) ?? 'scheduled');
  const count = (status: OperationalTaskStatus) => byStatus.get(status)?.length ?? 0;
  const nextTask = PRESSING.map((status) => byStatus.get(status)?.[0]).find(Boolean) ?? null;
  const statusOf = (job: Row) => statuses.jobs.get(job.id) ?? 'pending';
  const currentJob = jobs.find((job) =>
    nextTask ? job.id === normalizeText(nextTask.jobId) : statusOf(job) !== 'completed',
  );
  return {
    project: { ...project, projectStatus: statuses.projects.get(project.id) },
    jobs,
    tasks,
    completedTasks: count('completed'),
    currentTasks: count('in_progress') + count('in_review') + count('correction_open'),
    overdueTasks: count('overdue'),
    scheduledTasks: count('scheduled'),
    progressPercent: toPercent(count('completed'), tasks.length),
    currentJob: currentJob ? { ...currentJob, status: statusOf(currentJob) } : null,
    nextTask,
  };
}
