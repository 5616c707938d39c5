import {
  arrayUnion,
  query,
  serverTimestamp,
  where,
  type FieldValue,
  type Transaction,
} from 'firebase/firestore';
import { normalizeProject, type Project } from '@/services/commercial/projects/projectRecord';
import { readScheduleTasks } from '@/services/work/activities/activityReads';
import type { ScheduleTask } from '@/services/work/activities/activityRecord';
import { notifyProjectCompleted } from '@/services/work/notices/projectNotices';
import { buildCompletionHistoryEntry, normalizeJob, type Job } from '@/services/work/phases/workPhaseRecord';
import { getTasksForJob } from '@/services/work/planOrder';
import { REOPENED, toProjectStatusFields } from '@/services/work/projectStatusFields';
import {
  deriveOperationalJobStatus,
  deriveOperationalProjectStatus,
  hasFinalOutput,
  type OperationalJobStatus,
  type OperationalProjectStatus,
} from '@/services/work/statusDerivation';
import { newEntry, REPEATABLE } from '@/session/marks';
import { recordAt, recordsIn } from '@/session/places';
import { readRecords } from '@/session/reads';
import { changeRecords, type StepOutcome } from '@/session/writes';
import { createEntryId } from '@/values/entryIds';
import { normalizeText } from '@/values/text';

// Lists and dashboards read the stored statuses of work phases, projects and requests. After each change of an activity
// they are derived again here, and each completion that is reached or lost adds an entry to the history.

const RECALCULATED = 'Status was recalculated from child activity completion state.';
const TASKS_CHANGED = 'Hierarchy status was recalculated from child task changes.';

export async function getProjectJobs(projectId: string): Promise<Job[]> {
  return (await readRecords(recordsIn(`projects/${projectId}/jobs`))).map(normalizeJob);
}

export function getProjectTasks(projectId: string): Promise<ScheduleTask[]> {
  return readScheduleTasks(query(recordsIn('project_schedules'), where('projectId', '==', projectId)));
}

export interface HierarchyStatus {
  projectStatus: OperationalProjectStatus;
  jobStatuses: { jobId: string; status: OperationalJobStatus }[];
}

/** Updates the stored statuses of a whole project. Returns null when there is no such project. */
export async function recalculateProjectHierarchyCompletion(input: {
  projectId: unknown;
  reason?: unknown;
}): Promise<HierarchyStatus | null> {
  const projectId = normalizeText(input.projectId);
  if (!projectId) return null;
  const reason = normalizeText(input.reason) || RECALCULATED;
  const stored = await changeRecords((transaction) => recalculate(transaction, projectId, reason));
  if (!stored) return null;
  const { completedProject, ...hierarchy } = stored;
  if (completedProject) await tellClient(completedProject);
  return hierarchy;
}

interface Recalculation extends HierarchyStatus {
  /** Null unless this recalculation has just completed it. */
  completedProject: Project | null;
}

/**
 * The project is read before its work. If somebody else updates it meanwhile, the transaction starts again, so an older
 * result can't overwrite a newer one.
 */
async function recalculate(
  transaction: Transaction,
  projectId: string,
  reason: string,
): Promise<StepOutcome<Recalculation | null>> {
  const row = await transaction.get(recordAt(`projects/${projectId}`));
  if (!row.exists()) return { result: null, mark: REPEATABLE };
  const project = normalizeProject({ ...row.data(), id: projectId });
  const [jobs, tasks, request] = await Promise.all([
    getProjectJobs(projectId),
    getProjectTasks(projectId),
    project.requestId ? transaction.get(recordAt(`project_requests/${project.requestId}`)) : null,
  ]);

  const now = new Date();
  const judged = jobs.map((job) => {
    const status = deriveOperationalJobStatus(getTasksForJob(job.id, tasks), now);
    transaction.update(recordAt(`projects/${projectId}/jobs/${job.id}`), {
      status,
      updatedAt: serverTimestamp(),
      ...buildCompletionTransitionPatch({ record: job, nextStatus: status, reason }),
    });
    // `nextStatus` is written too, for work phases that still have that older field.
    return { ...job, status, nextStatus: status };
  });
  const projectStatus = deriveOperationalProjectStatus({ project, jobs: judged, tasks }, now);
  const entryId =
    projectStatus === 'completed' && !isComplete(project) ? createEntryId('completed') : undefined;
  transaction.update(
    row.ref,
    buildProjectPatch(project, projectStatus, { hasJobs: jobs.length > 0, reason, entryId }),
  );
  // Older projects can name a request that is gone: their work goes on without it.
  if (request?.exists()) transaction.update(request.ref, buildRequestPatch(projectStatus));
  const jobStatuses = judged.map(({ id, status }) => ({ jobId: id, status }));
  return {
    result: { projectStatus, jobStatuses, completedProject: entryId ? project : null },
    mark: entryId ? newEntry(row.ref, 'completionHistory', entryId) : REPEATABLE,
  };
}

/** Updates them after a change of one activity. Returns the new status of its work phase, or null without one. */
export async function recalculateJobAndProjectCompletion(input: {
  projectId: unknown;
  jobId: unknown;
}): Promise<OperationalJobStatus | null> {
  const [projectId, jobId] = [normalizeText(input.projectId), normalizeText(input.jobId)];
  if (!projectId || !jobId) return null;
  const hierarchy = await recalculateProjectHierarchyCompletion({ projectId, reason: TASKS_CHANGED });
  return hierarchy?.jobStatuses.find((job) => job.jobId === jobId)?.status ?? null;
}

function buildProjectPatch(
  project: Project,
  status: OperationalProjectStatus,
  { hasJobs, reason, entryId }: { hasJobs: boolean; reason: string; entryId?: string },
) {
  const finalOutputUploaded = hasFinalOutput(project);
  return {
    updatedAt: serverTimestamp(),
    finalOutputRequired: project.finalOutputRequired || finalOutputUploaded || hasJobs,
    finalOutputUploaded,
    ...buildCompletionTransitionPatch({
      record: project,
      nextStatus: status,
      reason: status === 'correction_open' ? REOPENED : reason,
      entryId,
    }),
    ...toProjectStatusFields(status),
  };
}

function buildRequestPatch(projectStatus: OperationalProjectStatus) {
  const isCompleted = projectStatus === 'completed';
  return {
    status: isCompleted ? 'completed' : 'converted_to_project',
    linkedProjectStatus: projectStatus,
    completedAt: isCompleted ? serverTimestamp() : null,
    updatedAt: serverTimestamp(),
  };
}

/** A work phase or a project, as far as its completion goes. */
interface Completable {
  projectStatus?: string | null;
  status?: string | null;
  completedAt?: Date | null;
  previousCompletedAt?: Date | null;
}

function isComplete(record: Completable): boolean {
  const status = normalizeText(record.projectStatus) || normalizeText(record.status);
  return status.toLowerCase() === 'completed' || Boolean(record.completedAt);
}

/** The completion fields of a record that moves to another status, with an entry when it becomes complete or no longer is. */
function buildCompletionTransitionPatch(move: {
  record: Completable;
  nextStatus: string;
  reason: string;
  /** Drawn here when absent. */
  entryId?: string;
}): Record<string, FieldValue | Date | string | null> {
  const { record, nextStatus, reason, entryId } = move;
  const wasComplete = isComplete(record);
  const previousCompletedAt = record.completedAt ?? record.previousCompletedAt ?? null;
  const logged = (type: 'completed' | 'invalidated') => ({
    previousCompletedAt,
    completionHistory: arrayUnion(
      buildCompletionHistoryEntry({ id: entryId, type, reason, previousCompletedAt, nextStatus }),
    ),
  });

  if (nextStatus === 'completed') {
    return {
      // A work phase or project that was complete before keeps its time of completion.
      ...(wasComplete && record.completedAt ? {} : { completedAt: serverTimestamp() }),
      completionBlockedReason: null,
      completionInvalidatedAt: null,
      completionInvalidationReason: null,
      ...(wasComplete ? {} : logged('completed')),
    };
  }
  if (!wasComplete) return { completedAt: null };
  return {
    completedAt: null,
    completionInvalidatedAt: serverTimestamp(),
    completionInvalidationReason: reason,
    ...logged('invalidated'),
  };
}

async function tellClient(project: Project) {
  if (!project.clientId) return;
  const title = project.title || project.requestTitle;
  await notifyProjectCompleted({
    clientId: project.clientId,
    companyId: project.companyId || project.clientId,
    projectId: project.id,
    requestId: project.requestId,
    projectTitle: title || 'Project',
    completionMessage: project.completionMessage ?? `${title || 'Your project'} has been completed.`,
    documentTitle: project.completionDocumentName,
    documentUrl: project.completionDocumentUrl,
  });
}
