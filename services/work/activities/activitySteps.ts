import { arrayUnion, serverTimestamp, type FieldValue, type Transaction } from 'firebase/firestore';
import type { ActivityGuard } from '@/services/work/activities/activityGuards';
import { buildStaffNotice } from '@/services/work/activities/activityNotices';
import {
  normalizeScheduleTask,
  type ExecutionHistoryEntry,
  type ScheduleTask,
} from '@/services/work/activities/activityRecord';
import { queueNotificationEvent, type NotificationEventInput } from '@/services/work/emails/emailEvents';
import { createStaffNotice } from '@/services/work/notices/createNotice';
import type { StaffNotice } from '@/services/work/notices/noticeRecords';
import { queueAppAuditEvent, type AuditActionType } from '@/session/auditEvents';
import { hasEntry, newEntry, REPEATABLE } from '@/session/marks';
import { recordAt } from '@/session/places';
import { changeRecords } from '@/session/writes';

// What all steps in an activity's life have in common: how they are written, and who is told of them.

/** The fields that a step writes, and the entry that tells of it. */
export interface ActivityStep {
  fields: { [Field in keyof ScheduleTask]?: ScheduleTask[Field] | FieldValue };
  entry: ExecutionHistoryEntry;
}

/** Writes a step that doesn't depend on what is stored. */
export function storeActivityStep(taskId: string, step: ActivityStep): Promise<void> {
  return changeRecords(async (transaction) => ({
    result: undefined,
    mark: writeStep(transaction, taskId, step),
  }));
}

/** Writes a step that depends on what is stored at that moment. Returns the activity as it was before. */
export function changeActivity(
  taskId: string,
  decide: (task: ScheduleTask) => ActivityStep,
  guard?: ActivityGuard,
): Promise<ScheduleTask> {
  return changeRecords(async (transaction) => {
    const task = await readGuardedActivity(transaction, taskId, guard);
    const step = decide(task);
    // A form that draws its entry's id may send it again after a lost answer.
    if (hasEntry(task.executionHistory, step.entry.id)) return { result: task, mark: REPEATABLE };
    return { result: task, mark: writeStep(transaction, taskId, step) };
  });
}

export async function readGuardedActivity(transaction: Transaction, taskId: string, guard?: ActivityGuard) {
  const stored = await transaction.get(recordAt(`project_schedules/${taskId}`));
  if (!stored.exists()) throw new Error('Task not found.');
  const task = normalizeScheduleTask({ ...stored.data(), id: taskId });
  if (guard && !guard(task)) throw new Error('This Activity has changed meanwhile. Please look at it again.');
  return task;
}

/** The entry is the step's mark. */
function writeStep(transaction: Transaction, taskId: string, { fields, entry }: ActivityStep) {
  const record = recordAt(`project_schedules/${taskId}`);
  transaction.update(record, {
    ...fields,
    executionHistory: arrayUnion(entry),
    updatedAt: serverTimestamp(),
  });
  return newEntry(record, 'executionHistory', entry.id);
}

/** Fails when one of the notices can't be written; the others stay. */
export async function notifyAssignedStaff(
  task: ScheduleTask,
  {
    staffIds,
    ...told
  }: { staffIds: readonly string[] } & Pick<StaffNotice, 'actionType' | 'title' | 'message'>,
): Promise<void> {
  await Promise.all(staffIds.map((staffId) => createStaffNotice(buildStaffNotice(task, staffId, told))));
}

interface ActivityEmail extends Pick<NotificationEventInput, 'eventType' | 'title' | 'body' | 'payload'> {
  /** The step's name in the log when the e-mail fails. */
  step: string;
  /** Who caused it. */
  createdBy: string | null;
  /** The activity's page for administrators when absent. */
  route?: string;
}

/** The e-mail to the activity's company. A failure is only logged. */
export function queueActivityEmail(task: ScheduleTask, { step, createdBy, ...event }: ActivityEmail): void {
  queueNotificationEvent({
    category: 'operational',
    visibility: 'all_company_users',
    // Without a client the event is still stored, but reaches nobody.
    companyId: task.companyId ?? task.clientId ?? 'internal',
    requestId: task.requestId,
    projectId: task.projectId,
    jobId: task.jobId,
    taskId: task.id,
    route: `/(admin)/task-details/${task.id}`,
    source: { collection: 'project_schedules', documentId: task.id, createdBy },
    ...event,
  }).catch((error: unknown) => console.warn(`Task ${step} event queue failed:`, error));
}

const AUDIT_LABELS = {
  activity_assigned: 'Activity assigned',
  activity_started: 'Activity started',
  activity_progress_note_added: 'Activity progress note added',
  activity_submitted_for_review: 'Activity submitted for review',
  activity_correction_submitted: 'Activity correction submitted',
  activity_completed_approved: 'Activity completion approved',
  activity_revision_requested: 'Activity revision requested',
  activity_correction_opened: 'Activity correction opened',
  activity_correction_resolved: 'Activity correction resolved',
} satisfies Partial<Record<AuditActionType, string>>;

export function queueActivityAudit(
  task: ScheduleTask,
  event: {
    actionType: keyof typeof AUDIT_LABELS;
    actorUid: string | null;
    /** Set for staff only; administrators' roles are looked up. */
    actorRole?: 'staff';
    summary: string;
  },
): void {
  queueAppAuditEvent({
    ...event,
    actionLabel: AUDIT_LABELS[event.actionType],
    companyId: task.companyId ?? task.clientId,
    clientId: task.clientId,
    entityType: 'project_schedule',
    entityId: task.id,
    entityLabel: task.title || 'Activity',
    route: `/(${event.actorRole ?? 'admin'})/task-details/${task.id}`,
  });
}
