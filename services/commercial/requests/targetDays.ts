import type { ProjectLike } from '@/services/commercial/projects/projectRecord';
import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import { getRequestDisplayStatus } from '@/services/commercial/requests/requestStatus';
import { readNumber } from '@/values/recordShape';
import { readClientDate } from '@/values/shownDates';
import { daysFromNow } from '@/values/storedTimes';

/** Nobody works towards the target any more. */
const ENDED = ['completed', 'cancelled', 'canceled', 'declined', 'archived'];

/**
 * From today to the target of a request or project, null when that is over. The stored count never counts down: it only
 * stands in for a date.
 */
export function countDaysToTarget(
  { targetCompletionDate, remainingDays }: ProjectLike | ProjectRequestLike,
  status: unknown,
): number | null {
  if (ENDED.includes(getRequestDisplayStatus({ status }))) return null;
  return daysFromNow(readClientDate(targetCompletionDate)) ?? readNumber(remainingDays);
}
