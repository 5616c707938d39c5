import type { Row } from '@/records/storedRecords';
import {
  deriveWorkStatuses,
  type OperationalJobStatus,
  type OperationalTaskStatus,
} from '@/services/work/statusDerivation';
import { toPercent } from '@/values/counts';
import { normalizeText } from '@/values/text';

/** A project's progress. Every status is derived when the function is called; stored ones aren't used. */
export interface ProjectSummary {
  /** With the derived status in `projectStatus`; `status` is the stored one. */
  project: Row<'projects'>;
  /** Work phases and activities, as they were passed in. */
  jobs: readonly Row<'projects/jobs'>[];
  tasks: Row<'project_schedules'>[];
  completedTasks: number;
  /** In progress, in review or being corrected. */
  currentTasks: number;
  overdueTasks: number;
  scheduledTasks: number;
  progressPercent: number;
  /** The next activity to carry out. */
  nextTask: Row<'project_schedules'> | null;
  /** The work phase of the next activity, or else the first open one; with its derived status. */
  currentJob: (Row<'projects/jobs'> & { status: OperationalJobStatus }) | null;
}

/** `nextOf` lists groups of statuses: the next activity is the first one of the first group that isn't empty. */
export function summarizeProject(
  { project, jobs, tasks }: Pick<ProjectSummary, 'project' | 'jobs' | 'tasks'>,
  nextOf: readonly (readonly OperationalTaskStatus[])[],
): ProjectSummary {
  const ownJobs = jobs.map((job) => ({ ...job, projectId: project.id }));
  const statuses = deriveWorkStatuses({ projects: [project], jobs: ownJobs, tasks });
  const withStatus = (...wanted: OperationalTaskStatus[]) =>
    tasks.filter(({ id }) => wanted.includes(statuses.tasks.get(id) ?? 'scheduled'));
  const statusOf = (job: Row<'projects/jobs'>) => statuses.jobs.get(job.id) ?? 'pending';

  const completedTasks = withStatus('completed').length;
  const [nextTask = null] = nextOf.flatMap((group) => withStatus(...group));
  const currentJob = jobs.find((job) =>
    nextTask ? job.id === normalizeText(nextTask.jobId) : statusOf(job) !== 'completed',
  );
  return {
    project: { ...project, projectStatus: statuses.projects.get(project.id) },
    jobs,
    tasks,
    completedTasks,
    currentTasks: withStatus('in_progress', 'in_review', 'correction_open').length,
    overdueTasks: withStatus('overdue').length,
    scheduledTasks: withStatus('scheduled').length,
    progressPercent: toPercent(completedTasks, tasks.length),
    nextTask,
    currentJob: currentJob ? { ...currentJob, status: statusOf(currentJob) } : null,
  };
}
