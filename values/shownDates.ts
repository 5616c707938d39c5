import { toJsDate } from '@/values/calendarDays';
import { countOf } from '@/values/counts';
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

/** How far a target date is away: "2 days left", "Due today", "Overdue by 1 day". Empty when nobody counted. */
export function getRemainingDaysLabel(days: number | null, word: 'left' | 'remaining' = 'left'): string {
  if (days === null) return '';
  if (days === 0) return 'Due today';
  const span = countOf(Math.abs(days), 'day');
  return days > 0 ? `${span} ${word}` : `Overdue by ${span}`;
}
