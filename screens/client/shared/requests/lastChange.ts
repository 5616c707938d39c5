import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import { readShownDate } from '@/values/shownDates';

const CHANGE_TIMES = [
  'updatedAt',
  'lastUpdatedAt',
  'quotationSentAt',
  'clientDecisionAt',
  'createdAt',
  'submittedAt',
] as const;

/**
 * Returns when a request was last changed. Parses only the first of `CHANGE_TIMES` that the request has, because lists call this
 * function for thousands of requests.
 */
export function readLastChange(request: ProjectRequestLike): Date | null {
  for (const field of CHANGE_TIMES) {
    const date = readShownDate(request[field]);
    if (date) return date;
  }
  return null;
}
