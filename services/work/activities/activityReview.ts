import { serverTimestamp } from 'firebase/firestore';
import type { ActivityGuard } from '@/services/work/activities/activityGuards';
import { buildAdminNotice, tellStaff } from '@/services/work/activities/activityNotices';
import { readActivity } from '@/services/work/activities/activityReads';
import {
  buildExecutionHistoryEntry,
  getAssignedStaffIds,
  isOfficiallyCompleted,
  type ExecutionHistoryType,
  type ScheduleTask,
} from '@/services/work/activities/activityRecord';
import {
  changeActivity,
  notifyAssignedStaff,
  queueActivityAudit,
  queueActivityEmail,
  storeActivityStep,
  type ActivityStep,
} from '@/services/work/activities/activitySteps';
import { recalculateJobAndProjectCompletion } from '@/services/work/completionRecalculation';
import { isCorrectionPending } from '@/services/work/statusDerivation';
import { createAdminNotice } from '@/services/work/notices/noticeInbox';
import { firstText, normalizeText, textOrNull } from '@/values/text';

// What administrators decide about an activity. Each step is stored first; then the project follows, and whoever is
// concerned is told. When one of these fails the step stays, and the administrator hears of the failure.

/** Values are taken as screens hold them; their trimmed text counts. */
interface Decision {
  taskId: unknown;
  adminId: unknown;
  notes?: unknown;
}

/** These decisions can be taken in any state, unless their guard says otherwise. */
interface GuardedDecision extends Decision {
  guard?: ActivityGuard;
}

function needText(value: unknown, message: string): string {
  const text = normalizeText(value);
  if (!text) throw new Error(message);
  return text;
}

/** What an approval, an override and a resolved correction leave. */
const COMPLETED = {
  executionStatus: 'approved_completed',
  completionApprovalStatus: 'approved',
  status: 'completed',
};

/** Work that was complete and is taken up again. */
const TAKEN_UP_AGAIN = {
  executionStatus: 'correction_requested',
  completionApprovalStatus: 'rejected',
  status: 'in_progress',
  completedAt: null,
  completionSource: null,
  manualStatusOverride: false,
};

/** The client sees no evidence as the activity's deliverable. */
const NO_DELIVERABLE = {
  approvedTaskReportUrl: null,
  approvedTaskReportName: null,
  approvedTaskReportType: null,
  approvedTaskReportVisibility: 'internal_only',
  approvedTaskReportApprovedAt: null,
};

function reviewed(adminId: string | null, notes: string | null) {
  return {
    adminCompletionReviewedAt: serverTimestamp(),
    adminCompletionReviewedBy: adminId,
    adminCompletionReviewNotes: notes,
  };
}

function correctionOpened(adminId: string | null, reason: string) {
  return {
    correctionStatus: 'open',
    changeOrderStatus: 'open',
    correctionReason: reason,
    correctionRequestedAt: serverTimestamp(),
    correctionRequestedBy: adminId,
    correctionResolutionNotes: null,
    correctionResolvedAt: null,
    correctionResolvedBy: null,
  };
}

function correctionResolved(adminId: string | null, notes: string) {
  return {
    correctionStatus: 'resolved',
    changeOrderStatus: 'resolved',
    correctionResolutionNotes: notes,
    correctionResolvedAt: serverTimestamp(),
    correctionResolvedBy: adminId,
  };
}

/** The evidence that an approval releases to the client. */
function deliverable(task: ScheduleTask): ActivityStep['fields'] {
  if (!task.staffCompletionReportUrl) {
    return {
      ...NO_DELIVERABLE,
      staffCompletionEvidenceVisibility: task.staffCompletionEvidenceVisibility ?? 'internal_only',
    };
  }
  return {
    staffCompletionEvidenceVisibility: 'client_visible',
    approvedTaskReportUrl: task.staffCompletionReportUrl,
    approvedTaskReportName: task.staffCompletionReportName,
    approvedTaskReportType: task.staffCompletionReportType,
    approvedTaskReportVisibility: 'client_visible',
    approvedTaskReportApprovedAt: serverTimestamp(),
  };
}

/** Work that is sent back stays with its assignees. Older records name only one, and get the lists that newer ones have. */
function completeAssignment(task: ScheduleTask): ActivityStep['fields'] {
  const { assignedStaffId, assignedStaffName, assignedTeamId, assignedTeamName, teamLeadId, teamLeadName } =
    task;
  const listOf = (list: string[], single: string | null) => (list.length === 0 && single ? [single] : list);
  return {
    assignedStaffId,
    assignedStaffName,
    assignedStaffIds: listOf(task.assignedStaffIds, assignedStaffId),
    assignedStaffNames: listOf(task.assignedStaffNames, assignedStaffName),
    assignedTeamId,
    assignedTeamName,
    teamLeadId,
    teamLeadName,
    assignmentMode: task.assignmentMode ?? (assignedTeamId ? 'team' : assignedStaffId ? 'individual' : null),
  };
}

export function isOverrideCompletion(task: ScheduleTask): boolean {
  return task.completionSource === 'admin_override' || task.manualStatusOverride === true;
}

function entryOf(type: ExecutionHistoryType, adminId: string | null, notes: string) {
  return buildExecutionHistoryEntry(type, 'admin', adminId, notes);
}

/** Everybody assigned, and whoever submitted the work if that is somebody else by now. */
function getConcernedStaffIds(task: ScheduleTask): string[] {
  return [...new Set([task.staffCompletionSubmittedBy ?? '', ...getAssignedStaffIds(task)])].filter(Boolean);
}

/** Completes an activity that staff have submitted, and releases its evidence. */
export async function approveTaskCompletion(input: GuardedDecision): Promise<void> {
  const taskId = needText(input.taskId, 'taskId is required to approve completion.');
  const adminId = textOrNull(input.adminId);
  const notes = normalizeText(input.notes);
  const update = notes || 'Activity completion approved by admin.';

  const task = await changeActivity(
    taskId,
    (stored) => ({
      fields: {
        ...COMPLETED,
        completedAt: serverTimestamp(),
        completionSource: 'staff_submission',
        manualStatusOverride: false,
        ...reviewed(adminId, notes || null),
        ...deliverable(stored),
        ...(isCorrectionPending(stored) &&
          correctionResolved(adminId, notes || 'Corrected work approved by admin.')),
        latestUpdate: update,
      },
      entry: entryOf('admin_approval', adminId, update),
    }),
    input.guard,
  );

  await recalculateJobAndProjectCompletion(task);
  queueActivityEmail(task, {
    step: 'approved',
    eventType: 'task_completed',
    title: 'Activity Completion Approved',
    body: `${task.title || 'An activity'} has been approved as completed.`,
    route: `/(client)/task-details/${taskId}`,
    payload: { completionSource: 'staff_submission' },
    createdBy: adminId,
  });
  await notifyAssignedStaff(task, {
    staffIds: getConcernedStaffIds(task),
    ...tellStaff('admin_approval', task),
  });
  queueActivityAudit(task, {
    actionType: 'activity_completed_approved',
    actorUid: adminId,
    summary: notes || `${task.title || 'Activity'} was approved as completed.`,
  });
}

/** Sends submitted work back to staff. */
export async function requestTaskCompletionRevision(input: GuardedDecision): Promise<void> {
  const taskId = needText(input.taskId, 'taskId is required to request revision.');
  const adminId = textOrNull(input.adminId);
  const notes =
    normalizeText(input.notes) || 'Admin requested revision before activity completion can be approved.';

  const task = await changeActivity(
    taskId,
    (stored) => ({
      fields: {
        ...completeAssignment(stored),
        executionStatus: 'revision_requested',
        completionApprovalStatus: 'rejected',
        status: 'in_progress',
        completedAt: null,
        revisionRequestedAt: serverTimestamp(),
        ...reviewed(adminId, notes),
        latestUpdate: notes,
      },
      entry: entryOf('admin_revision_requested', adminId, notes),
    }),
    input.guard,
  );

  await recalculateJobAndProjectCompletion(task);
  queueActivityEmail(task, {
    step: 'revision',
    eventType: 'task_revision_requested',
    title: 'Activity Revision Requested',
    body: `${task.title || 'An activity'} needs staff revision before completion approval.`,
    payload: { adminCompletionReviewNotes: notes },
    createdBy: adminId,
  });
  await notifyAssignedStaff(task, {
    staffIds: getConcernedStaffIds(task),
    ...tellStaff('admin_revision_requested', task),
  });
  queueActivityAudit(task, {
    actionType: 'activity_revision_requested',
    actorUid: adminId,
    summary: notes,
  });
}

/** Takes back an approval that came too early. */
export async function reopenApprovedCompletionForRevision(input: Decision): Promise<void> {
  const taskId = needText(input.taskId, 'taskId is required to reopen completion.');
  const reason = needText(input.notes, 'A reason is required to reopen approved work.');
  const adminId = textOrNull(input.adminId);

  const task = await changeActivity(taskId, (stored) => {
    if (isOverrideCompletion(stored)) {
      throw new Error('Use Undo Override for emergency override completions.');
    }
    if (!isOfficiallyCompleted(stored)) throw new Error('Only officially completed tasks can be reopened.');
    return {
      fields: {
        ...TAKEN_UP_AGAIN,
        revisionRequestedAt: serverTimestamp(),
        ...reviewed(adminId, reason),
        ...NO_DELIVERABLE,
        staffCompletionEvidenceVisibility: 'internal_only',
        ...correctionOpened(adminId, reason),
        latestUpdate: `Approved completion reopened for revision: ${reason}`,
      },
      entry: entryOf('admin_approval_reopened', adminId, reason),
    };
  });

  await recalculateJobAndProjectCompletion(task);
  await notifyAssignedStaff(task, {
    staffIds: getAssignedStaffIds(task),
    ...tellStaff('admin_approval_reopened', task),
  });
}

/** Completes an activity without a submission by staff. */
export async function markTaskCompletedByAdminOverride(input: GuardedDecision): Promise<void> {
  const taskId = needText(input.taskId, 'taskId is required for manual override.');
  const reason = needText(input.notes, 'A reason is required before using emergency admin override.');
  const adminId = textOrNull(input.adminId);

  const task = await changeActivity(
    taskId,
    () => ({
      fields: {
        ...COMPLETED,
        completedAt: serverTimestamp(),
        completionSource: 'admin_override',
        manualStatusOverride: true,
        statusOverrideReason: reason,
        ...reviewed(adminId, reason),
        latestUpdate: reason,
      },
      entry: entryOf('admin_override', adminId, reason),
    }),
    input.guard,
  );

  await recalculateJobAndProjectCompletion(task);
}

/** Takes back a completion by override: to whoever is assigned, else to the plan. */
export async function reopenAdminOverrideCompletion(input: Decision): Promise<void> {
  const taskId = needText(input.taskId, 'taskId is required to reopen override completion.');
  const reason = needText(input.notes, 'A reason is required to undo an emergency override.');
  const adminId = textOrNull(input.adminId);

  const task = await changeActivity(taskId, (stored) => {
    if (!isOverrideCompletion(stored)) {
      throw new Error('This task was not completed through emergency override.');
    }
    const isAssigned = getAssignedStaffIds(stored).length > 0 || stored.assignedTeamId !== null;
    return {
      fields: {
        ...TAKEN_UP_AGAIN,
        ...(!isAssigned && { status: 'scheduled', executionStatus: 'scheduled' }),
        revisionRequestedAt: isAssigned ? serverTimestamp() : null,
        statusOverrideReason: '',
        ...reviewed(adminId, reason),
        latestUpdate: `Emergency override reopened: ${reason}`,
      },
      entry: entryOf('override_reopened', adminId, reason),
    };
  });

  await recalculateJobAndProjectCompletion(task);
  await notifyAssignedStaff(task, {
    staffIds: getAssignedStaffIds(task),
    ...tellStaff('override_reopened', task),
  });
}

/** Opens a formal correction of completed work. */
export async function requestCompletedTaskCorrection(input: {
  taskId: unknown;
  adminId: unknown;
  reason: unknown;
}): Promise<void> {
  const taskId = needText(input.taskId, 'taskId is required to request a correction.');
  const reason = needText(input.reason, 'A correction reason is required.');
  const adminId = textOrNull(input.adminId);

  const task = await changeActivity(taskId, (stored) => {
    if (!isOfficiallyCompleted(stored)) {
      throw new Error('Formal correction can only be opened after official completion.');
    }
    return {
      fields: {
        ...TAKEN_UP_AGAIN,
        ...correctionOpened(adminId, reason),
        ...NO_DELIVERABLE,
        latestUpdate: `Formal correction opened: ${reason}`,
      },
      entry: entryOf('correction_requested', adminId, reason),
    };
  });

  await recalculateJobAndProjectCompletion(task);
  await notifyAssignedStaff(task, {
    staffIds: getConcernedStaffIds(task),
    ...tellStaff('correction_requested', task),
  });
  queueActivityEmail(task, {
    step: 'correction',
    eventType: 'general_update',
    title: 'Activity Correction Opened',
    body: `${task.title || 'A completed activity'} has a formal correction/change-order record.`,
    payload: { correctionStatus: 'open' },
    createdBy: adminId,
  });
  queueActivityAudit(task, {
    actionType: 'activity_correction_opened',
    actorUid: adminId,
    summary: reason,
  });
}

/** Closes a correction, with or without new work by staff. */
export async function resolveCompletedTaskCorrection(input: {
  taskId: unknown;
  adminId: unknown;
  resolutionNotes?: unknown;
  reason?: unknown;
  guard?: ActivityGuard;
}): Promise<void> {
  const taskId = needText(input.taskId, 'taskId is required to resolve a correction.');
  const notes = needText(firstText(input.resolutionNotes, input.reason), 'Resolution notes are required.');
  const adminId = textOrNull(input.adminId);

  const task = await changeActivity(
    taskId,
    (stored) => ({
      fields: {
        ...COMPLETED,
        completedAt: stored.completedAt ?? serverTimestamp(),
        completionSource: stored.completionSource ?? 'staff_submission',
        manualStatusOverride: isOverrideCompletion(stored),
        ...correctionResolved(adminId, notes),
        latestUpdate: `Formal correction resolved: ${notes}`,
      },
      entry: entryOf('correction_resolved', adminId, notes),
    }),
    input.guard,
  );

  await recalculateJobAndProjectCompletion(task);
  queueActivityEmail(task, {
    step: 'correction resolution',
    eventType: 'general_update',
    title: 'Activity Correction Resolved',
    body: `${task.title || 'A completed activity'} correction/change-order record has been resolved.`,
    payload: { correctionStatus: 'resolved' },
    createdBy: adminId,
  });
  queueActivityAudit(task, {
    actionType: 'activity_correction_resolved',
    actorUid: adminId,
    summary: notes,
  });
}

export type AccountabilityTarget = 'team' | 'team_lead' | 'individual';

/** Asks staff how far they are. They and the administrators are told before the activity keeps a note of it. */
export async function sendTaskAccountabilityQuery(input: {
  taskId: unknown;
  adminId: unknown;
  target?: AccountabilityTarget;
  message?: unknown;
}): Promise<void> {
  const taskId = needText(input.taskId, 'taskId is required to send an accountability query.');
  const adminId = textOrNull(input.adminId);
  const task = await readActivity(taskId);
  const staffIds = findAnswerable(task, input.target ?? 'team');
  if (staffIds.length === 0) {
    throw new Error('No assigned staff member is available for this accountability query.');
  }
  const told = tellStaff('accountability_query', task);
  const message = normalizeText(input.message) || told.message;

  await notifyAssignedStaff(task, { ...told, staffIds, message });
  await createAdminNotice(
    buildAdminNotice(task, {
      actionType: 'task_accountability_query_sent',
      title: 'Accountability Query Sent',
      message,
    }),
  );
  await storeActivityStep(taskId, {
    fields: { latestUpdate: `Admin requested an operational update: ${message}` },
    entry: entryOf('task_updated', adminId, `Accountability query sent: ${message}`),
  });
}

function findAnswerable(task: ScheduleTask, target: AccountabilityTarget): string[] {
  if (target === 'team_lead' && task.teamLeadId) return [task.teamLeadId];
  if (target === 'individual') return task.assignedStaffId ? [task.assignedStaffId] : [];
  return getAssignedStaffIds(task);
}
