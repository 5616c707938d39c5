import {
  arrayRemove,
  arrayUnion,
  serverTimestamp,
  type FieldValue,
  type Transaction,
} from 'firebase/firestore';
import type { ActivityGuard } from '@/services/work/activities/activityGuards';
import { buildStaffNotice } from '@/services/work/activities/activityNotices';
import {
  normalizeScheduleTask,
  type ExecutionHistoryEntry,
  type ScheduleTask,
} from '@/services/work/activities/activityRecord';
import { type ProjectWork, readProjectWork, storeStatuses } from '@/services/work/completionRecalculation';
import { queueNotificationEvent, type NotificationEventInput } from '@/services/work/emails/emailEvents';
import { writeAdminNotice, writeStaffNotice } from '@/services/work/notices/createNotice';
import type { AdminNotice, StaffNotice } from '@/services/work/notices/noticeRecords';
import type { PreparedNotice } from '@/services/work/notices/prepareClientNotification';
import { queueAppAuditEvent, type AuditActionType } from '@/session/auditEvents';
import { waitWhileOnline } from '@/session/behindActions';
import { Refusal } from '@/session/errors';
import { hasEntry, type Mark, newEntry, REPEATABLE } from '@/session/marks';
import { recordAt } from '@/session/places';
import { changeRecords } from '@/session/writes';

// What all steps in an activity's life have in common: how they are written, and who is told of them.

/** The fields that a step writes, and the entry that tells of it. */
export interface ActivityStep {
  fields: { [Field in keyof ScheduleTask]?: ScheduleTask[Field] | FieldValue };
  entry: ExecutionHistoryEntry;
  /** The stored entry that the new one takes the place of. */
  replaced?: ExecutionHistoryEntry;
  /** Writes who is told of it, so that nobody misses a step whose answer was lost. */
  alongside?: (transaction: Transaction) => void;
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
    step.alongside?.(transaction);
    return { result: task, mark: writeStep(transaction, taskId, step) };
  });
}

/** A step by an administrator, and who is told of it. */
export interface AdminStep extends Pick<ActivityStep, 'fields'> {
  entry?: ExecutionHistoryEntry;
  toldStaff?: { staffIds: readonly string[] } & Pick<StaffNotice, 'actionType' | 'title' | 'message'>;
  toldAdmins?: AdminNotice;
  toldClient?: PreparedNotice | null;
}

/**
 * Writes an administrator's step together with everything that follows from it: the statuses of the work phase, the
 * project and the request, and the notices. So either all of it is stored, or nothing. Returns the activity as it was
 * before.
 */
export async function takeAdminStep(
  taskId: string,
  decide: (task: ScheduleTask) => AdminStep,
  guard?: ActivityGuard,
): Promise<ScheduleTask> {
  const { task, emails } = await changeRecords(async (transaction) => {
    const stored = await readGuardedActivity(transaction, taskId, guard);
    const work = await readProjectWork(transaction, stored.projectId);
    const step = decide(stored);
    const mark = writeStep(transaction, taskId, step);
    const statuses = work && storeStatuses(transaction, withChange(work, taskId, step.fields));
    const { toldStaff, toldAdmins, toldClient } = step;
    for (const staffId of toldStaff?.staffIds ?? []) {
      writeStaffNotice(transaction, buildStaffNotice(stored, staffId, toldStaff!));
    }
    if (toldAdmins) writeAdminNotice(transaction, toldAdmins);
    toldClient?.write(transaction);
    return {
      result: { task: stored, emails: [toldClient, statuses?.completion] },
      mark: mark ?? toldClient?.mark ?? REPEATABLE,
    };
  });
  await Promise.all(emails.flatMap((email) => email?.queueEmail() ?? []));
  return task;
}

/** A project's work, in which one activity has these fields already. */
export function withChange(work: ProjectWork, taskId: string, fields: ActivityStep['fields']): ProjectWork {
  return { ...work, tasks: work.tasks.map((task) => (task.id === taskId ? { ...task, ...fields } : task)) };
}

const CHANGED_MEANWHILE = 'This Activity has changed meanwhile. Please look at it again.';

export async function readGuardedActivity(transaction: Transaction, taskId: string, guard?: ActivityGuard) {
  const stored = await transaction.get(recordAt(`project_schedules/${taskId}`));
  if (!stored.exists()) throw new Error('Task not found.');
  const task = normalizeScheduleTask({ ...stored.data(), id: taskId });
  if (guard && !guard(task)) throw new Refusal(CHANGED_MEANWHILE);
  return task;
}

/** The entry is the step's mark. */
function writeStep(transaction: Transaction, taskId: string, step: ActivityStep): Mark;
function writeStep(transaction: Transaction, taskId: string, step: AdminStep): Mark | null;
function writeStep(
  transaction: Transaction,
  taskId: string,
  { fields, entry, replaced }: AdminStep & Pick<ActivityStep, 'replaced'>,
): Mark | null {
  const record = recordAt(`project_schedules/${taskId}`);
  if (replaced) transaction.update(record, { executionHistory: arrayRemove(replaced) });
  transaction.update(record, {
    ...fields,
    ...(entry && { executionHistory: arrayUnion(entry) }),
    updatedAt: serverTimestamp(),
  });
  return entry ? newEntry(record, 'executionHistory', entry.id) : null;
}

interface ActivityEmail extends Pick<NotificationEventInput, 'eventType' | 'title' | 'body' | 'payload'> {
  /** Who caused it. */
  createdBy: string | null;
  /** The activity's page for administrators when absent. */
  route?: string;
}

/** Sends the e-mail to the activity's company. A failure is only logged, under the name of the step. */
export function queueActivityEmail(
  task: ScheduleTask,
  { step, ...email }: ActivityEmail & { step: string },
): Promise<void> {
  const queued = queueNotificationEvent(describeActivityEmail(task, email));
  return waitWhileOnline(queued, `Task ${step} event queue failed:`);
}

export function describeActivityEmail(
  task: ScheduleTask,
  { createdBy, ...event }: ActivityEmail,
): NotificationEventInput {
  return {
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
  };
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
