import {
  getTaskExecutionStatus,
  isOfficiallyCompleted,
  type ScheduleTask,
} from '@/services/work/activities/activityRecord';
import { isCorrectionPending } from '@/services/work/statusDerivation';

// An administrator decides on what his page shows, and then types his password. Meanwhile staff submit and colleagues
// reschedule. A guard says what must still be true of the stored activity at the moment of the write.

export type ActivityGuard = (stored: ScheduleTask) => boolean;

export const isAwaitingApproval: ActivityGuard = (task) =>
  getTaskExecutionStatus(task) === 'submitted_for_review';

export const isStillOpen: ActivityGuard = (task) => !isOfficiallyCompleted(task);

/** Completed work changes hands only while it is being corrected. */
export const isAssignable: ActivityGuard = (task) =>
  !isAwaitingApproval(task) && (isStillOpen(task) || isCorrectionPending(task));

/** The submission that was shown is the one that waits. */
export function awaitsReviewAsShown(shown: ScheduleTask): ActivityGuard {
  return (stored) => isAwaitingApproval(stored) && submittedAt(stored) === submittedAt(shown);
}

/** For what wipes a submission: there is none that nobody has seen. */
export function hasNothingNewerThan(shown: ScheduleTask): ActivityGuard {
  return (stored) => isStillOpen(stored) && submittedAt(stored) <= submittedAt(shown);
}

function submittedAt(task: ScheduleTask): number {
  return task.staffCompletionSubmittedAt?.getTime() ?? 0;
}
