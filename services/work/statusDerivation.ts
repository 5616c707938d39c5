import type { ProjectLike } from '@/services/commercial/projects/projectRecord';
import type { ScheduleTaskLike } from '@/services/work/activities/activityRecord';
import { getTaskPrimaryDate } from '@/services/work/activities/activitySchedule';
import type { JobLike } from '@/services/work/phases/workPhaseRecord';
import { getTasksForJob, sortTasksBySchedule } from '@/services/work/planOrder';
import { groupBy } from '@/values/groupBy';
import { lookUp } from '@/values/lookUp';
import { daysFromNow } from '@/values/storedTimes';
import { firstText, normalizeText } from '@/values/text';

// What state activities, work phases and projects are in. Stored statuses are snapshots: screens derive them anew from
// review, correction, execution, the admin's override and the planned day.

/** An activity's state on timelines. */
export type TaskDisplayState = 'completed' | 'current' | 'overdue' | 'pending';
/** An activity's state in lists and counts. */
export type OperationalTaskStatus =
  | 'scheduled'
  | 'in_progress'
  | 'overdue'
  | 'in_review'
  | 'correction_open'
  | 'completed';
export type JobDisplayState = TaskDisplayState;
export type OperationalJobStatus =
  | 'pending'
  | 'in_progress'
  | 'overdue'
  | 'in_review'
  | 'correction_open'
  | 'completed';
export type OperationalProjectStatus =
  | 'active'
  | 'in_progress'
  | 'overdue'
  | 'in_review'
  | 'correction_open'
  | 'awaiting_completion_report'
  | 'completed';

/** The words that stored statuses and overrides use for each state. */
const STATE_WORDS: Record<string, TaskDisplayState> = {
  completed: 'completed',
  complete: 'completed',
  done: 'completed',
  current: 'current',
  in_progress: 'current',
  ongoing: 'current',
  overdue: 'overdue',
  delayed: 'overdue',
  attention_needed: 'overdue',
  pending: 'pending',
  scheduled: 'pending',
  rescheduled: 'pending',
};

const OPERATIONAL_STATUS_OF_STATE: Record<TaskDisplayState, OperationalTaskStatus> = {
  completed: 'completed',
  current: 'in_progress',
  overdue: 'overdue',
  pending: 'scheduled',
};

/** "In Progress", "in-progress" and "in_progress" are one status. */
export function normalizeStatusValue(value: unknown): string {
  // Nearly all values are stored in this form already, and long lists read thousands of them.
  if (typeof value === 'string' && /^[a-z_]*$/.test(value)) return value;
  return normalizeText(value)
    .toLowerCase()
    .replace(/[\s-]+/g, '_');
}

function getStateOfWord(word: string): TaskDisplayState | null {
  return lookUp(STATE_WORDS, word) ?? null;
}

function getApprovalStatus(task: ScheduleTaskLike): string {
  return normalizeStatusValue(task.completionApprovalStatus);
}

function getExecutionStatus(task: ScheduleTaskLike): string {
  return normalizeStatusValue(task.executionStatus);
}

/** Older records keep the correction in `changeOrderStatus`. */
export function getCorrectionStatus(task: ScheduleTaskLike): string {
  return normalizeStatusValue(task.correctionStatus) || normalizeStatusValue(task.changeOrderStatus);
}

/** Whether completed work is being corrected, or the correction waits for its review. */
export function isCorrectionPending(task: ScheduleTaskLike): boolean {
  return ['open', 'submitted_for_review'].includes(getCorrectionStatus(task));
}

/**
 * The status that an admin has set by hand; the stored status when the override is only a flag. Empty without an
 * override.
 */
function getManualOverrideStatus(task: ScheduleTaskLike): string {
  const override = task.manualStatusOverride;
  const text =
    override === true ? 'true' : typeof override === 'string' ? normalizeStatusValue(override) : '';
  if (text === 'true') return normalizeStatusValue(task.status);
  return text === 'false' ? '' : text;
}

function getManualOverrideState(task: ScheduleTaskLike): TaskDisplayState | null {
  return getStateOfWord(getManualOverrideStatus(task));
}

/** What an activity's own fields say, read once for all rules. */
interface Activity<Task = ScheduleTaskLike> {
  task: Task;
  correctionOpen: boolean;
  awaitingReview: boolean;
  completed: boolean;
  /** Assigned or started. */
  inHand: boolean;
  /** Open, and marked as the work in progress. */
  current: boolean;
  overrideState: TaskDisplayState | null;
  /** Days until the planned day: negative when it has passed, null without one. */
  days: number | null;
  overdue: boolean;
}

function judgeActivity<Task extends ScheduleTaskLike>(task: Task, now = new Date()): Activity<Task> {
  const correction = getCorrectionStatus(task);
  const execution = getExecutionStatus(task);
  const approval = getApprovalStatus(task);
  const stored = getStateOfWord(normalizeStatusValue(task.status));
  const override = getStateOfWord(normalizeStatusValue(task.manualStatusOverride));
  const days = daysFromNow(getTaskPrimaryDate(task), now);

  const correctionOpen =
    correction === 'open' || execution === 'revision_requested' || execution === 'correction_requested';
  const awaitingReview =
    execution === 'submitted_for_review' || correction === 'submitted_for_review' || approval === 'pending';
  const settled = !correctionOpen && !awaitingReview;
  const completed =
    settled &&
    approval !== 'rejected' &&
    (approval === 'approved' ||
      execution === 'approved_completed' ||
      Boolean(task.completedAt) ||
      stored === 'completed' ||
      override === 'completed');
  const inHand = execution === 'in_progress' || execution === 'assigned';
  return {
    task,
    correctionOpen,
    awaitingReview,
    completed,
    inHand,
    current: settled && !completed && (inHand || stored === 'current' || override === 'current'),
    overrideState: getManualOverrideState(task),
    days,
    overdue: !completed && days !== null && days < 0,
  };
}

export function isTaskCompleted(task: ScheduleTaskLike | null | undefined): boolean {
  return Boolean(task) && judgeActivity(task!).completed;
}

/** The activities of one work phase in the order of the plan. */
interface WorkPhase<Task = ScheduleTaskLike> {
  activities: Activity<Task>[];
  /** Position of the first activity that isn't completed: it holds up all later ones. -1 without one. */
  firstOpen: number;
  /** Position of the activity that is being worked on, -1 without one. */
  current: number;
}

function readWorkPhase<Task extends ScheduleTaskLike>(tasks: readonly Task[], now: Date): WorkPhase<Task> {
  return orderWorkPhase(sortTasksBySchedule(tasks).map((task) => judgeActivity(task, now)));
}

function orderWorkPhase<Task>(activities: Activity<Task>[]): WorkPhase<Task> {
  const firstOpen = activities.findIndex((activity) => !activity.completed);
  const saidToBe = activities.findIndex(
    ({ current, overrideState, days }) => current && (overrideState === 'current' || !days),
  );
  const isDue = firstOpen !== -1 && (activities[firstOpen]!.days ?? 0) <= 0;
  return { activities, firstOpen, current: saidToBe !== -1 ? saidToBe : isDue ? firstOpen : -1 };
}

function isBlocked(phase: WorkPhase, position: number): boolean {
  return phase.firstOpen !== -1 && position > phase.firstOpen;
}

function findPosition(phase: WorkPhase, task: ScheduleTaskLike): number {
  return phase.activities.findIndex((activity) => activity.task.id === task.id);
}

interface TaskContext {
  now?: Date;
  /** The activities of the same work phase. When they are given, an activity is held up by the earlier ones. */
  jobTasks?: readonly ScheduleTaskLike[];
}

export function deriveOperationalTaskStatus(
  task: ScheduleTaskLike | null | undefined,
  context: TaskContext = {},
): OperationalTaskStatus {
  if (!task) return 'scheduled';
  const { activity, phase, position } = placeTask(task, context);
  return deriveStatus(activity, phase, position);
}

function placeTask(task: ScheduleTaskLike, { now = new Date(), jobTasks = [] }: TaskContext) {
  const phase = jobTasks.length > 0 ? readWorkPhase(jobTasks, now) : null;
  return { activity: judgeActivity(task, now), phase, position: phase ? findPosition(phase, task) : -1 };
}

function deriveState(activity: Activity, phase: WorkPhase | null, position: number): TaskDisplayState {
  if (activity.completed) return 'completed';
  // Whatever the planned day says: the work has begun, and isn't late while it waits for its review.
  if (activity.awaitingReview || activity.correctionOpen) return 'current';
  if (activity.overrideState) return activity.overrideState;
  if (activity.days !== null && activity.days > 0) return 'pending';
  if (activity.current && !activity.days) return 'current';
  if (phase && isBlocked(phase, position)) return activity.overdue ? 'overdue' : 'pending';
  if (phase && position !== -1 && position === phase.current) return 'current';
  if (activity.days === 0) return 'current';
  return activity.overdue ? 'overdue' : 'pending';
}

function deriveStatus(activity: Activity, phase: WorkPhase | null, position: number): OperationalTaskStatus {
  if (activity.correctionOpen) return 'correction_open';
  if (activity.awaitingReview) return 'in_review';
  if (activity.completed) return 'completed';
  if (activity.overdue) return 'overdue';
  if (activity.inHand) return 'in_progress';
  return OPERATIONAL_STATUS_OF_STATE[deriveState(activity, phase, position)];
}

/** Derives the status of a work phase from its activities. */
export function deriveOperationalJobStatus(
  jobTasks: readonly ScheduleTaskLike[],
  now = new Date(),
): OperationalJobStatus {
  return deriveStatusOfPhase(readWorkPhase(jobTasks, now));
}

function deriveStatusOfPhase(phase: WorkPhase): OperationalJobStatus {
  const statuses = new Set(
    phase.activities.map((activity, position) => deriveStatus(activity, phase, position)),
  );
  if (statuses.size === 0) return 'pending';
  if (statuses.size === 1 && statuses.has('completed')) return 'completed';
  const pressing = (['correction_open', 'in_review', 'overdue', 'in_progress'] as const).find((s) =>
    statuses.has(s),
  );
  return pressing ?? (statuses.has('completed') ? 'in_progress' : 'pending');
}

/** Each activity of a work phase with its state, in the order of the plan. */
export function derivePhaseStates<Task extends ScheduleTaskLike>(
  jobTasks: readonly Task[],
  now = new Date(),
): { task: Task; state: TaskDisplayState }[] {
  const phase = readWorkPhase(jobTasks, now);
  return phase.activities.map((activity, position) => ({
    task: activity.task,
    state: deriveState(activity, phase, position),
  }));
}

/** The state of a work phase on timelines, given all activities. */
export function deriveJobState(
  job: JobLike,
  tasks: readonly ScheduleTaskLike[],
  now = new Date(),
): JobDisplayState {
  const states = new Set(derivePhaseStates(getTasksForJob(job.id, tasks), now).map(({ state }) => state));
  if (states.size === 0) return 'pending';
  if (states.size === 1 && states.has('completed')) return 'completed';
  if (states.has('overdue')) return 'overdue';
  return states.has('current') || states.has('completed') ? 'current' : 'pending';
}

/** Whether the project's final deliverable is there. */
export function hasFinalOutput(project: ProjectLike): boolean {
  return [
    project.completionDocumentUrl,
    project.completionDocumentName,
    project.finalReportUrl,
    project.finalReportDocumentUrl,
  ].some((value) => normalizeText(value) !== '');
}

export function deriveOperationalProjectStatus(
  work: { project: ProjectLike; jobs?: readonly JobLike[]; tasks?: readonly ScheduleTaskLike[] },
  now = new Date(),
): OperationalProjectStatus {
  const activities = sortTasksBySchedule(work.tasks ?? []).map((task) => judgeActivity(task, now));
  const phases = groupIntoPhases(activities);
  const jobs = (work.jobs ?? []).map((job) => {
    const phase = phases.get(normalizeText(job.id));
    return phase ? deriveStatusOfPhase(phase) : readStoredJobStatus(job);
  });
  return deriveStatusOfProject(work.project, jobs, activities);
}

/** The work phases by id, from activities in the order of their plan. */
function groupIntoPhases(activities: readonly Activity[]): Map<string, WorkPhase> {
  const groups = groupBy(activities, ({ task }) => normalizeText(task.jobId));
  return new Map([...groups].map(([jobId, own]) => [jobId, orderWorkPhase(own)]));
}

/** The status of a work phase without activities, for its project's status. */
function readStoredJobStatus(job: JobLike): OperationalJobStatus {
  const stored = normalizeStatusValue(firstText(job.nextStatus, job.projectTaskStatus, job.status));
  switch (stored) {
    case 'completed':
    case 'correction_open':
    case 'in_review':
    case 'overdue':
    case 'in_progress':
      return stored;
    case 'current':
      return 'in_progress';
    default:
      return 'pending';
  }
}

function deriveStatusOfProject(
  project: ProjectLike,
  jobs: readonly OperationalJobStatus[],
  activities: readonly Activity[],
): OperationalProjectStatus {
  if (jobs.length === 0 || activities.length === 0) {
    const stored = normalizeStatusValue(project.projectStatus) || normalizeStatusValue(project.status);
    return stored === 'completed' ? 'in_progress' : 'active';
  }
  const ofJobs = new Set<string>(jobs);
  const ofTasks = new Set<string>(activities.map((activity) => deriveStatus(activity, null, -1)));
  const all = [...ofJobs, ...ofTasks];
  if (all.every((status) => status === 'completed')) {
    return hasFinalOutput(project) ? 'completed' : 'awaiting_completion_report';
  }
  // The status of a work phase counts before that of a single activity.
  const pressing = ['correction_open', 'in_review', 'overdue'] as const;
  const found =
    pressing.find((status) => ofJobs.has(status)) ?? pressing.find((status) => ofTasks.has(status));
  return found ?? (all.includes('in_progress') || all.includes('completed') ? 'in_progress' : 'active');
}

/** Derived statuses by id. */
export interface WorkStatuses {
  tasks: Map<string, OperationalTaskStatus>;
  jobs: Map<string, OperationalJobStatus>;
  projects: Map<string, OperationalProjectStatus>;
}

/**
 * The statuses of many projects at once, for lists. Each record is read once, so the time grows in proportion to their
 * number. An activity's status here ignores the other activities; that of its work phase doesn't.
 */
export function deriveWorkStatuses(
  work: { projects: readonly ProjectLike[]; jobs: readonly JobLike[]; tasks: readonly ScheduleTaskLike[] },
  now = new Date(),
): WorkStatuses {
  const activities = sortTasksBySchedule(work.tasks).map((task) => judgeActivity(task, now));
  const activitiesByProject = groupBy(activities, ({ task }) => normalizeText(task.projectId));
  const jobsByProject = groupBy(work.jobs, (job) => normalizeText(job.projectId));

  const tasks = new Map(
    activities.map((activity) => [normalizeText(activity.task.id), deriveStatus(activity, null, -1)]),
  );
  const jobs: WorkStatuses['jobs'] = new Map();
  const projects: WorkStatuses['projects'] = new Map();
  for (const project of work.projects) {
    const id = normalizeText(project.id);
    const own = activitiesByProject.get(id) ?? [];
    const phases = groupIntoPhases(own);
    const counted = (jobsByProject.get(id) ?? []).map((job) => {
      const phase = phases.get(normalizeText(job.id));
      const status = phase ? deriveStatusOfPhase(phase) : 'pending';
      jobs.set(normalizeText(job.id), status);
      return phase ? status : readStoredJobStatus({ ...job, status });
    });
    projects.set(id, deriveStatusOfProject(project, counted, own));
  }
  return { tasks, jobs, projects };
}

/** How many activities of a work phase are completed on its timeline. */
export function countCompletedTasks(jobTasks: readonly ScheduleTaskLike[], now = new Date()): number {
  return derivePhaseStates(jobTasks, now).filter(({ state }) => state === 'completed').length;
}

/** The next open activity after the given one, or else the first open one of the list. */
export function getNextOpenTask<Task extends ScheduleTaskLike>(
  tasks: readonly Task[],
  afterId: unknown,
  now = new Date(),
): Task | null {
  const phase = readWorkPhase(tasks, now);
  const id = normalizeText(afterId);
  const open = phase.activities
    .map((activity, position) => ({
      task: activity.task,
      position,
      state: deriveState(activity, phase, position),
    }))
    .filter(({ state }) => state !== 'completed');
  const after = id ? findPosition(phase, { id }) : -1;
  const next = after === -1 ? undefined : open.find(({ position }) => position > after);
  return (next ?? open[0])?.task ?? null;
}
