import { readOwnRecord, RecordUnavailableError } from '@/screens/client/shared/company/ownRecord';
import type { CompanyViewer } from '@/screens/client/shared/company/useCompanyLoad';
import { readActivitiesOf, readProjectWithPhases } from '@/screens/client/shared/delivery/companyWork';
import type { ReleasedFile } from '@/services/commercial/documents/releasedOutputs';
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
import type { Row } from '@/session/storedRecords';
import { groupBy } from '@/values/groupBy';
import { firstText, normalizeText, normalizeWord } from '@/values/text';

interface PhaseProgress {
  job: Row<'projects/jobs'>;
  state: JobDisplayState;
  completed: number;
  total: number;
}

export interface ActivityDetails {
  /** As stored, with the older fields that `normalizeScheduleTask` drops. */
  task: Row<'project_schedules'>;
  /** Within its work phase. The page never shows the operational status. */
  state: TaskDisplayState;
  project: Row<'projects'> | null;
  /** All of its project, else of its work phase, in the order of their plan. */
  tasks: Row<'project_schedules'>[];
  /** Those of its work phase, itself among them. */
  siblings: { task: Row<'project_schedules'>; state: TaskDisplayState }[];
  phases: PhaseProgress[];
  /** May be the activity itself. */
  next: { task: Row<'project_schedules'>; jobTitle: string } | null;
  jobTitle: string;
  /** Empty when nothing names it. */
  projectTitle: string;
}

/** What stands above an activity that was shown and can't be had any more. */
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
  // The company's read misses an older activity that is the member's only by who made it.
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

/**
 * The approved report unless it is internal, else the staff's own once it is approved and released. `getReleasedTaskReport`
 * is stricter: lists leave out a report that says nothing of its visibility.
 */
export function getDeliverable(task: ScheduleTaskLike): ReleasedFile | null {
  const isReportShown = normalizeWord(task.approvedTaskReportVisibility) !== 'internal_only';
  const isEvidenceShown =
    normalizeWord(task.completionApprovalStatus) === 'approved' &&
    normalizeWord(task.staffCompletionEvidenceVisibility) === 'client_visible';
  const shown = (ofReport: unknown, ofEvidence: unknown) =>
    firstText(isReportShown ? ofReport : '', isEvidenceShown ? ofEvidence : '');
  const url = shown(task.approvedTaskReportUrl, task.staffCompletionReportUrl);
  const name = shown(task.approvedTaskReportName, task.staffCompletionReportName) || 'Approved deliverable';
  return url ? { url, name } : null;
}
