import { toJsDate } from '@/services/commercial/calendarDays';
import { formatShortDate } from '@/services/commercial/dateLabels';
import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';

/**
 * The date of a stored value, as the client's screens read it. A day that is written YYYY-MM-DD is that day here, at noon.
 * A plain number is no date: nobody can tell seconds from milliseconds.
 */
export function readClientDate(value: unknown): Date | null {
  return typeof value === 'number' ? null : toJsDate(value);
}

const CHANGE_TIMES = [
  'updatedAt',
  'lastUpdatedAt',
  'quotationSentAt',
  'clientDecisionAt',
  'createdAt',
  'submittedAt',
] as const;

/** When a request was last changed: the first of these times that it has. A list asks thousands, so the rest isn't read. */
export function readLastChange(request: ProjectRequestLike): Date | null {
  for (const field of CHANGE_TIMES) {
    const date = readClientDate(request[field]);
    if (date) return date;
  }
  return null;
}

/** "05 Mar 2026". */
export function formatDate(date: Date | null, missing = 'Date not set'): string {
  return formatShortDate(date) || missing;
}

/** How far the target date is away, as it was when it was saved; empty when nobody counted. */
export function getRemainingDaysLabel(days: number | null): string {
  if (days === null) return '';
  if (days === 0) return 'Due today';
  const count = Math.abs(days);
  const unit = count === 1 ? 'day' : 'days';
  return days > 0 ? `${count} ${unit} left` : `Overdue by ${count} ${unit}`;
}
