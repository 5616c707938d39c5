import type { ProjectLike } from '@/services/commercial/projects/projectRecord';
import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import { claimsSentQuotation, getRequestDisplayStatus } from '@/services/commercial/requests/requestStatus';
import { readNumber } from '@/values/recordShape';
import { readClientDate } from '@/values/shownDates';
import { daysFromNow } from '@/values/storedTimes';
import { normalizeWord } from '@/values/text';

/** Nobody works towards the target any more. */
const ENDED = ['completed', 'cancelled', 'canceled', 'declined', 'archived'];

/** Nothing can begin before he has answered. */
function isWithClient(status: unknown): boolean {
  return claimsSentQuotation(status) || normalizeWord(status) === 'pending_client_confirmation';
}

/**
 * From today to the target of a request or project, null when that is over or nobody is late for it. The stored count never
 * counts down: it only stands in for a date.
 */
export function countDaysToTarget(
  {
    targetCompletionDate,
    remainingDays,
    linkedProjectStatus,
    previousCompletedAt,
  }: ProjectLike & Pick<ProjectRequestLike, 'linkedProjectStatus'>,
  status: unknown,
): number | null {
  if (ENDED.includes(getRequestDisplayStatus({ status }))) return null;
  const days = daysFromNow(readClientDate(targetCompletionDate)) ?? readNumber(remainingDays);
  if (days === null || days >= 0) return days;
  // Of work that is all approved only the report is still to come, and a correction doesn't make late what was completed.
  const isDone =
    Boolean(previousCompletedAt) ||
    [status, linkedProjectStatus].map(normalizeWord).includes('awaiting_completion_report');
  return isDone || isWithClient(status) ? null : days;
}
