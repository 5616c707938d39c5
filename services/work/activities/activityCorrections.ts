import { serverTimestamp } from 'firebase/firestore';
import type { Press } from '@/records/presses';
import { Refusal } from '@/records/refusals';
import { type ActivityGuard, isAwaitingApproval } from '@/services/work/activities/activityGuards';
import { tellStaff } from '@/services/work/activities/activityNotices';
import { isOfficiallyCompleted } from '@/services/work/activities/activityRecord';
import {
  queueActivityAudit,
  prepareActivityEmail,
  takeAdminStep,
} from '@/services/work/activities/activitySteps';
import {
  COMPLETED,
  correctionOpened,
  correctionResolved,
  deliverable,
  buildAdminEntry,
  getConcernedStaffIds,
  isOverrideCompletion,
  needText,
  NO_DELIVERABLE,
  TAKEN_UP_AGAIN,
} from '@/services/work/activities/reviewFields';
import { firstText, textOrNull } from '@/values/text';

/** Opens a formal correction of completed work. */
export async function requestCompletedTaskCorrection(input: {
  taskId: unknown;
  adminId: unknown;
  reason: unknown;
  press?: Press;
}): Promise<void> {
  const taskId = needText(input.taskId, 'taskId is required to request a correction.');
  const reason = needText(input.reason, 'A correction reason is required.');
  const adminId = textOrNull(input.adminId);

  const guard: ActivityGuard = (stored) => {
    if (isOfficiallyCompleted(stored)) return true;
    throw new Refusal('Formal correction can only be opened after official completion.');
  };
  const task = await takeAdminStep(
    taskId,
    (stored) => ({
      fields: {
        ...TAKEN_UP_AGAIN,
        ...correctionOpened(adminId, reason),
        ...NO_DELIVERABLE,
        latestUpdate: `Formal correction opened: ${reason}`,
      },
      entry: buildAdminEntry('correction_requested', adminId, reason),
      toldStaff: { staffIds: getConcernedStaffIds(stored), ...tellStaff('correction_requested', stored) },
      mailed: prepareActivityEmail(stored, {
        eventType: 'general_update',
        title: 'Activity Being Corrected',
        body: `Tavrel is correcting the work on ${stored.title || 'a completed activity'}.`,
        payload: { correctionStatus: 'open' },
        createdBy: adminId,
      }),
    }),
    { guard, press: input.press },
  );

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
  press?: Press;
}): Promise<void> {
  const taskId = needText(input.taskId, 'taskId is required to resolve a correction.');
  const notes = needText(firstText(input.resolutionNotes, input.reason), 'Resolution notes are required.');
  const adminId = textOrNull(input.adminId);

  const task = await takeAdminStep(
    taskId,
    (stored) => ({
      fields: {
        ...COMPLETED,
        completedAt: stored.completedAt ?? serverTimestamp(),
        completionSource: stored.completionSource ?? 'staff_submission',
        manualStatusOverride: isOverrideCompletion(stored),
        // Corrected work that waits for its review is accepted with it. Without a report of its own the earlier one returns.
        ...(isAwaitingApproval(stored) && deliverable(stored)),
        ...correctionResolved(adminId, notes),
        latestUpdate: `Formal correction resolved: ${notes}`,
      },
      entry: buildAdminEntry('correction_resolved', adminId, notes),
      mailed: prepareActivityEmail(stored, {
        eventType: 'general_update',
        title: 'Activity Corrected',
        body: `The correction of ${stored.title || 'a completed activity'} is finished.`,
        payload: { correctionStatus: 'resolved' },
        createdBy: adminId,
      }),
    }),
    input,
  );

  queueActivityAudit(task, {
    actionType: 'activity_correction_resolved',
    actorUid: adminId,
    summary: notes,
  });
}
