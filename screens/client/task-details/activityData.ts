import type { Row } from '@/records/storedRecords';
import { readOwnRecord, RecordUnavailableError } from '@/screens/client/shared/company/ownRecord';
import type { CompanyViewer } from '@/screens/client/shared/company/useCompanyLoad';
import { readActivitiesOf, readProjectWithPhases } from '@/screens/client/shared/delivery/companyWork';
import { isProjectScheduleTask, type ScheduleTaskLike } from '@/services/work/activities/activityRecord';
import { sortTasksBySchedule } from '@/services/work/planOrder';
import {
  countCompletedTasks,
  deriveJobState,
  derivePhaseStates,
  getNextOpenTask,
  type JobDisplayState,
  type TaskDisplayState,
} from '@/services/work/statusDerivation';
import { groupBy } from '@/values/groupBy';
import { firstText, normalizeText } from '@/values/text';

interface PhaseProgress {
  job: Row<'projects/jobs'>;
  state: JobDisplayState;
  completed: number;
  total: number;
}

export interface ActivityDetails {
  /** As stored, with the older fields that `normalizeScheduleTask` drops. */
  task: Row<'project_schedules'>;
  /** Its state among the activities of its work phase. The page never shows the operational status. */
  state: TaskDisplayState;
  project: Row<'projects'> | null;
  /** All activities of its project, or of its work phase when it names no project, in planned order. */
  tasks: Row<'project_schedules'>[];
  /** The activities of its work phase, including this one. */
  siblings: { task: Row<'project_schedules'>; state: TaskDisplayState }[];
  phases: PhaseProgress[];
  /** The next open activity, which may be this one. */
  next: { task: Row<'project_schedules'>; jobTitle: string } | null;
  jobTitle: string;
  /** Empty when no record names the project. */
  projectTitle: string;
}

/** Shown above an activity that was loaded before and can no longer be read. */
const REFUSALS = {
  missing: 'This activity could not be refreshed. Showing the latest loaded details.',
  foreign: 'Live update paused because this activity could not be verified for your company.',
};

export async function loadActivityDetails(
  id: string,
  { scope, profile }: Pick<CompanyViewer, 'scope' | 'profile'>,
): Promise<ActivityDetails> {
  const task = await readOwnRecord(`project_schedules/${id}`, scope, REFUSALS);
  if (!isProjectScheduleTask(task)) throw new RecordUnavailableError(REFUSALS.missing);

  const [projectId, jobId] = [normalizeText(task.projectId), normalizeText(task.jobId)];
  const [{ project, jobs }, others] = await Promise.all([
    projectId ? readProjectWithPhases(projectId, scope, profile) : { project: null, jobs: [] },
    projectId || jobId ? readActivitiesOf(projectId ? { projectId } : { jobId }, scope) : [],
  ]);
  // The company's query misses an older activity that is the member's only because he created it.
  const tasks = sortTasksBySchedule([task, ...others.filter((other) => other.id !== id)]);

  const byPhase = groupBy(tasks, (other) => normalizeText(other.jobId));
  const own = jobId ? byPhase.get(jobId)! : tasks;
  const siblings = derivePhaseStates(own);
  const next = getNextOpenTask(own, id);
  const titleOfPhase = (of: ScheduleTaskLike): unknown =>
    jobs.find((job) => job.id === normalizeText(of.jobId))?.title;
  return {
    task,
    state: siblings.find((sibling) => sibling.task === task)!.state,
    project,
    tasks,
    siblings,
    phases: jobs.map((job) => describePhase(job, byPhase.get(job.id) ?? [])),
    next: next && { task: next, jobTitle: normalizeText(next.jobTitle ?? titleOfPhase(next)) },
    jobTitle: firstText(task.jobTitle, titleOfPhase(task), 'Parent Task'),
    projectTitle: firstText(task.projectTitle, project?.title, project?.requestTitle),
  };
}

function describePhase(job: Row<'projects/jobs'>, tasks: readonly ScheduleTaskLike[]): PhaseProgress {
  return {
    job,
    state: deriveJobState(job, tasks),
    completed: countCompletedTasks(tasks),
    total: tasks.length,
  };
}
