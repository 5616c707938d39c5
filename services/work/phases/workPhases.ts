import { query, serverTimestamp, where } from 'firebase/firestore';
import type { ActivityGuard } from '@/services/work/activities/activityGuards';
import { readScheduleTasks } from '@/services/work/activities/activityReads';
import type { ScheduleTask, ScheduleTaskLike } from '@/services/work/activities/activityRecord';
import { markTaskCompletedByAdminOverride } from '@/services/work/activities/activityReview';
import { deriveOperationalJobStatus, type OperationalJobStatus } from '@/services/work/statusDerivation';
import { codeOf } from '@/session/errors';
import { recordAt, recordsIn } from '@/session/places';
import { commitInBatches, commitWrites } from '@/session/writes';
import { normalizeText } from '@/values/text';

// Work phases store the state of their activities, and activities the title of their work phase. Rename or delete
// either of them through this file, so that the other is updated.

/** Activities in one batch; the last one of a deletion also takes the work phase. */
const BATCH_SIZE = 450;

/** Ids may be passed as the screens have them: they are trimmed here. */
interface JobIds {
  projectId: unknown;
  jobId: unknown;
}

type KnownIds = Record<keyof JobIds, string>;

function readIds({ projectId, jobId }: JobIds): KnownIds | null {
  const ids = { projectId: normalizeText(projectId), jobId: normalizeText(jobId) };
  return ids.projectId && ids.jobId ? ids : null;
}

function jobReference({ projectId, jobId }: KnownIds) {
  return recordAt(`projects/${projectId}/jobs/${jobId}`);
}

export async function readJobTasks({ projectId, jobId }: KnownIds): Promise<ScheduleTask[]> {
  const tasks = await readScheduleTasks(query(recordsIn('project_schedules'), where('jobId', '==', jobId)));
  return tasks.filter((task) => task.projectId === projectId);
}

/**
 * Stores the status that follows from a work phase's activities. `overrideTaskPatch` holds the fields of an activity
 * that is being changed; one that has just been deleted is left out.
 */
export async function recalculateProjectJobStatus(
  input: JobIds & { overrideTaskId?: unknown; overrideTaskPatch?: ScheduleTaskLike; excludeTaskId?: unknown },
): Promise<OperationalJobStatus | null> {
  const ids = readIds(input);
  if (!ids) return null;
  const [overrideId, excludedId] = [normalizeText(input.overrideTaskId), normalizeText(input.excludeTaskId)];
  const tasks = (await readJobTasks(ids))
    .filter((task) => task.id !== excludedId)
    .map((task) => (task.id === overrideId ? { ...task, ...input.overrideTaskPatch } : task));
  const status = deriveOperationalJobStatus(tasks);
  await commitWrites((batch) => batch.update(jobReference(ids), { status, updatedAt: serverTimestamp() }));
  return status;
}

/** Copies the work phase's title to its activities. Returns how many there are. */
async function updateLinkedTaskJobTitle(input: JobIds & { jobTitle: unknown }): Promise<number> {
  const ids = readIds(input);
  if (!ids) return 0;
  const tasks = await readJobTasks(ids);
  const jobTitle = normalizeText(input.jobTitle) || 'Job';
  await commitInBatches(tasks, BATCH_SIZE, (batch, task) =>
    batch.update(recordAt(`project_schedules/${task.id}`), { jobTitle, updatedAt: serverTimestamp() }),
  );
  return tasks.length;
}

/** If it fails halfway, repeating the edit completes it. */
export async function editJobAndSyncTasks(
  input: JobIds & { title: unknown; description?: unknown },
): Promise<{ updatedTaskCount: number }> {
  const ids = readIds(input);
  if (!ids) throw new Error('projectId and jobId are required to edit a job.');
  const title = normalizeText(input.title);
  if (!title) throw new Error('Job title is required.');
  const description = normalizeText(input.description);
  await commitWrites((batch) =>
    batch.update(jobReference(ids), { title, description, updatedAt: serverTimestamp() }),
  );
  return { updatedTaskCount: await updateLinkedTaskJobTitle({ ...ids, jobTitle: title }) };
}

/** Completes an activity by emergency override. Returns its new status. */
export async function completeTaskAndRecalculate(input: {
  taskId: unknown;
  adminId: unknown;
  statusOverrideReason: unknown;
  guard?: ActivityGuard;
}): Promise<'completed'> {
  const { taskId, adminId, statusOverrideReason: notes, guard } = input;
  if (!normalizeText(taskId)) throw new Error('taskId is required to complete a task.');
  if (!normalizeText(notes)) throw new Error('Emergency admin override requires a reason.');
  await markTaskCompletedByAdminOverride({ taskId, adminId, notes, guard });
  return 'completed';
}

/** Deletes an activity. Returns the new status of its work phase, or null when there is none. */
export async function deleteTaskAndRecalculate(
  input: JobIds & { taskId: unknown },
): Promise<OperationalJobStatus | null> {
  const taskId = normalizeText(input.taskId);
  if (!taskId) return null;
  await commitWrites((batch) => batch.delete(recordAt(`project_schedules/${taskId}`)));
  try {
    return await recalculateProjectJobStatus({ ...input, excludeTaskId: taskId });
  } catch (error) {
    // Activities can outlive their work phase. The deletion itself has succeeded.
    if (codeOf(error) === 'not-found') return null;
    throw error;
  }
}

/**
 * Deletes a work phase with its activities. The work phase is deleted together with the last of them, so that no
 * activity is left without it, and repeating the deletion completes one that failed halfway.
 */
export async function deleteJobAndLinkedTasks(
  input: JobIds,
): Promise<{ deletedTaskCount: number; deletedTaskIds: string[] }> {
  const ids = readIds(input);
  if (!ids) throw new Error('projectId and jobId are required to delete a job.');
  const tasks = await readJobTasks(ids);
  await commitInBatches(
    tasks,
    BATCH_SIZE,
    (batch, task) => batch.delete(recordAt(`project_schedules/${task.id}`)),
    (batch) => batch.delete(jobReference(ids)),
  );
  return { deletedTaskCount: tasks.length, deletedTaskIds: tasks.map((task) => task.id) };
}
