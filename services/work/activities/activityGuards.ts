import {
  getAssignedStaffIds,
  type ExecutionHistoryEntry,
  getTaskExecutionStatus,
  isOfficiallyCompleted,
  type ScheduleTask,
} from '@/services/work/activities/activityRecord';
import { isCorrectionPending } from '@/services/work/statusDerivation';

// An administrator decides by what his page shows, and then types his password. Meanwhile staff may submit and
// colleagues reschedule. A guard says what must still be true of the stored activity when the decision is written.

export type ActivityGuard = (
  stored: ScheduleTask,
  /** The last step, if he has taken it himself and his page may not show it. */
  own?: ExecutionHistoryEntry | null,
) => boolean;

export const isAwaitingApproval: ActivityGuard = (task) =>
  getTaskExecutionStatus(task) === 'submitted_for_review';

export const isStillOpen: ActivityGuard = (task) => !isOfficiallyCompleted(task);

/** Completed work can be assigned again only while it is being corrected. */
const isAssignable: ActivityGuard = (task) =>
  !isAwaitingApproval(task) && (isStillOpen(task) || isCorrectionPending(task));

/** Whoever was assigned when the page was loaded still is. */
export function assignableAsShown(shown: ScheduleTask): ActivityGuard {
  const assigneesOf = (task: ScheduleTask) => [task.assignedTeamId, ...getAssignedStaffIds(task)].join('\n');
  return (stored, own) =>
    isAssignable(stored) && (isAssignment(own) || assigneesOf(stored) === assigneesOf(shown));
}

function isAssignment(step: ExecutionHistoryEntry | null | undefined): boolean {
  return step?.type === 'staff_assignment' || step?.type === 'team_assignment';
}

/** The submission that the page showed is still the one that awaits review. */
export function awaitsReviewAsShown(shown: ScheduleTask): ActivityGuard {
  return (stored) => isAwaitingApproval(stored) && submittedAt(stored) === submittedAt(shown);
}

/** For steps that clear a submission or pass over it: nothing has been submitted that the page hasn't shown. */
export function hasNothingNewerThan(shown: ScheduleTask): ActivityGuard {
  return (stored) => isStillOpen(stored) && submittedAt(stored) <= submittedAt(shown);
}

/** The correction is still pending, and no corrected work has been submitted that the page hasn't shown. */
export function correctionStandsAsShown(shown: ScheduleTask): ActivityGuard {
  return (stored) => isCorrectionPending(stored) && hasNothingNewerThan(shown)(stored);
}

/** Nobody has taken another step since. */
export function standsAsShown(shown: ScheduleTask): ActivityGuard {
  return (stored) =>
    getTaskExecutionStatus(stored) === getTaskExecutionStatus(shown) &&
    submittedAt(stored) === submittedAt(shown);
}

function submittedAt(task: ScheduleTask): number {
  return task.staffCompletionSubmittedAt?.getTime() ?? 0;
}
