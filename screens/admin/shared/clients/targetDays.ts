import type { Row } from '@/session/reads';
import { readNumber } from '@/values/recordShape';
import { readClientDate } from '@/values/shownDates';
import { daysFromNow } from '@/values/storedTimes';

/** From today to the target of a request or project. The stored count never counts down: it only stands in for a date. */
export function countDaysToTarget({ targetCompletionDate, remainingDays }: Row): number | null {
  return daysFromNow(readClientDate(targetCompletionDate)) ?? readNumber(remainingDays);
}
