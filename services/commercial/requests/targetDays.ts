import type { ProjectLike } from '@/services/commercial/projects/projectRecord';
import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import { getRequestDisplayStatus } from '@/services/commercial/requests/requestStatus';
import { readNumber } from '@/values/recordShape';
import { readClientDate } from '@/values/shownDates';
import { daysFromNow } from '@/values/storedTimes';
import { normalizeWord } from '@/values/text';

/** Nobody works towards the target any more. */
const ENDED = ['completed', 'cancelled', 'canceled', 'declined', 'archived'];

/**
 * From today to the target of a request or project, null when that is over. Work that is all approved isn't late any more:
 * only its report is still to come. The stored count never counts down: it only stands in for a date.
 */
export function countDaysToTarget(
  {
    targetCompletionDate,
    remainingDays,
    linkedProjectStatus,
  }: ProjectLike & Pick<ProjectRequestLike, 'linkedProjectStatus'>,
  status: unknown,
): number | null {
  if (ENDED.includes(getRequestDisplayStatus({ status }))) return null;
  const days = daysFromNow(readClientDate(targetCompletionDate)) ?? readNumber(remainingDays);
  const isApproved = [status, linkedProjectStatus].map(normalizeWord).includes('awaiting_completion_report');
  return isApproved && days !== null && days < 0 ? null : days;
}
