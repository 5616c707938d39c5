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
import {
  type NotificationEventInput,
  type PreparedEvent,
  prepareNotificationEvent,
} from '@/services/work/emails/emailEvents';
import { writeAdminNotice, writeStaffNotice } from '@/services/work/notices/createNotice';
import type { AdminNotice, StaffNotice } from '@/services/work/notices/noticeRecords';
import type { PreparedNotice } from '@/services/work/notices/prepareClientNotification';
import { queueAppAuditEvent, type AuditActionType } from '@/session/auditEvents';
import { waitWhileOnline } from '@/session/behindActions';
import { Refusal } from '@/session/errors';
import { hasEntry, type Mark, newEntry, REPEATABLE } from '@/session/marks';
import { recordAt } from '@/session/places';
import { getFieldsBefore, rememberUnheard } from '@/session/unheardSteps';
import { changeRecords } from '@/session/writes';
import { isSame } from '@/values/isSame';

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
): Promise<ScheduleTask> {
  return changeRecords(async (transaction) => {
    const task = await readActivityToChange(transaction, taskId);
    const step = decide(task);
    // A form that draws its entry's id may send it again after a lost answer.
    if (hasEntry(task.executionHistory, step.entry.id)) return { result: task, mark: REPEATABLE };
    step.alongside?.(transaction);
    return { result: task, mark: writeStep(transaction, taskId, step) };
  });
}

/** A step by an administrator, and who is told of it. */
export interface AdminStep extends Pick<ActivityStep, 'fields' | 'replaced'> {
  entry?: ExecutionHistoryEntry;
  toldStaff?: { staffIds: readonly string[] } & Pick<StaffNotice, 'actionType' | 'title' | 'message'>;
  toldAdmins?: AdminNotice;
  toldClient?: PreparedNotice | null;
  /** E-mails to the client without a notice in the app. */
  mailed?: PreparedEvent | null;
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
  const { before, emails } = await changeRecords(async (transaction) => {
    const stored = await readActivityToChange(transaction, taskId);
    const work = await readProjectWork(transaction, stored.projectId);
    const { task, step, earlier } = decideAgain(stored, (shown) => {
      checkGuard(shown, guard);
      return decide(shown);
    });
    if (earlier) return { result: earlier, mark: REPEATABLE };
    const mark = writeStep(transaction, taskId, step);
    const statuses = work && storeStatuses(transaction, withChange(work, taskId, step.fields));
    const { toldStaff, toldAdmins, toldClient, mailed } = step;
    for (const staffId of toldStaff?.staffIds ?? []) {
      writeStaffNotice(transaction, buildStaffNotice(task, staffId, toldStaff!));
    }
    if (toldAdmins) writeAdminNotice(transaction, toldAdmins);
    toldClient?.write(transaction);
    mailed?.write(transaction);
    const mail = mailed && { queueEmail: () => waitWhileOnline(mailed.queueEmails(), EMAIL_FAILED) };
    const result = { before: task, step, emails: [toldClient, mail, statuses?.completion] };
    if (step.entry) unheard.add(taskId, result);
    return { result, mark: mark ?? toldClient?.mark ?? REPEATABLE };
  });
  unheard.forget(taskId);
  await Promise.all(emails.flatMap((email) => email?.queueEmail() ?? []));
  return before;
}

const EMAIL_FAILED = 'Activity email event queue failed:';

interface TakenStep {
  before: ScheduleTask;
  step: AdminStep;
  emails: (Pick<PreparedNotice, 'queueEmail'> | null | undefined)[];
}

const unheard = rememberUnheard<TakenStep>();

/** The activity's last step, if it was taken on this device and seemed to fail. Nobody else has taken one since. */
function findOwnStep({ id, executionHistory }: ScheduleTask): TakenStep | null {
  const last = executionHistory.at(-1);
  return last ? unheard.find(id, ({ step }) => step.entry?.id === last.id) : null;
}

/**
 * Decides on the stored activity. When the administrator's last step was stored unheard, his page still shows the activity
 * as it was before, and he decides on that. The same step again then counts as the `earlier` one, and another one takes its
 * place where the two exclude each other.
 */
function decideAgain(
  stored: ScheduleTask,
  decide: (task: ScheduleTask) => AdminStep,
): { task: ScheduleTask; step: AdminStep; earlier?: TakenStep } {
  const own = findOwnStep(stored);
  const fieldsBefore = own && getFieldsBefore({ before: own.before, fields: own.step.fields });
  const before = { ...stored, ...fieldsBefore };
  const instead = own && tryTo(() => decide(before));
  if (!instead) return { task: stored, step: decide(stored) };
  if (saysTheSame(instead, own.step)) return { task: before, step: own.step, earlier: own };
  const further = tryTo(() => decide(stored));
  if (further) return { task: stored, step: further };
  // New words don't touch where the activity stands.
  if (!instead.entry) return { task: stored, step: instead };
  const fields = { ...fieldsBefore, ...instead.fields };
  // Everybody has been told of the decision, and its words stand in the history.
  if (isReworded(instead, own.step)) {
    return { task: before, step: { fields, entry: instead.entry, replaced: own.step.entry } };
  }
  return { task: before, step: { ...instead, fields } };
}

function tryTo<Result>(action: () => Result): Result | null {
  try {
    return action();
  } catch {
    return null;
  }
}

function isReworded(...[now, before]: [AdminStep, AdminStep]): boolean {
  return now.entry?.type === before.entry?.type && isSame(now.toldStaff, before.toldStaff);
}

function saysTheSame(...steps: [AdminStep, AdminStep]): boolean {
  const [one, other] = steps.map(({ fields, entry }) => JSON.stringify([fields, entry?.type, entry?.notes]));
  return one === other;
}

/** A project's work, in which one activity has these fields already. */
export function withChange(work: ProjectWork, taskId: string, fields: ActivityStep['fields']): ProjectWork {
  return { ...work, tasks: work.tasks.map((task) => (task.id === taskId ? { ...task, ...fields } : task)) };
}

const CHANGED_MEANWHILE = 'This Activity has changed meanwhile. Please look at it again.';

/** For an administrator, whose own last step is no reason to refuse the next. */
export async function readGuardedActivity(transaction: Transaction, taskId: string, guard: ActivityGuard) {
  const task = await readActivityToChange(transaction, taskId);
  const own = findOwnStep(task);
  if (!own || !guard(own.before)) checkGuard(task, guard);
  return task;
}

async function readActivityToChange(transaction: Transaction, taskId: string): Promise<ScheduleTask> {
  const stored = await transaction.get(recordAt(`project_schedules/${taskId}`));
  if (!stored.exists()) throw new Error('Task not found.');
  return normalizeScheduleTask({ ...stored.data(), id: taskId });
}

function checkGuard(task: ScheduleTask, guard?: ActivityGuard) {
  if (guard && !guard(task)) throw new Refusal(CHANGED_MEANWHILE);
}

/** The entry is the step's mark. */
function writeStep(transaction: Transaction, taskId: string, step: ActivityStep): Mark;
function writeStep(transaction: Transaction, taskId: string, step: AdminStep): Mark | null;
function writeStep(
  transaction: Transaction,
  taskId: string,
  { fields, entry, replaced }: AdminStep,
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

/** Prepares an e-mail to the activity's company. */
export function prepareActivityEmail(
  task: ScheduleTask,
  { createdBy, ...event }: ActivityEmail,
): PreparedEvent | null {
  return prepareNotificationEvent({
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
  });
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
