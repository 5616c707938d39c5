import type { ProjectLike } from '@/services/commercial/projects/projectRecord';
import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import { readNumber } from '@/values/recordShape';
import { readClientDate } from '@/values/shownDates';
import { daysFromNow } from '@/values/storedTimes';

/** From today to the target of a request or project. The stored count never counts down: it only stands in for a date. */
export function countDaysToTarget({
  targetCompletionDate,
  remainingDays,
}: ProjectLike | ProjectRequestLike): number | null {
  return daysFromNow(readClientDate(targetCompletionDate)) ?? readNumber(remainingDays);
}
