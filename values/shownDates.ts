import { toJsDate } from '@/values/calendarDays';
import { formatShortDate } from '@/values/dateLabels';

/**
 * The date of a stored value, as screens read it. A day that is written YYYY-MM-DD is that day here, at noon.
 * A plain number is no date: nobody can tell seconds from milliseconds.
 */
export function readClientDate(value: unknown): Date | null {
  return typeof value === 'number' ? null : toJsDate(value);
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
