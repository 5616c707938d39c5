import { toJsDate } from '@/values/calendarDays';
import { formatCount } from '@/values/counts';
import { formatShortDate } from '@/values/dateLabels';

/**
 * Reads a stored date for display. A string in the form YYYY-MM-DD becomes noon of that day in the device's time zone. A plain
 * number isn't read as a date, because it could be seconds or milliseconds.
 */
export function readShownDate(value: unknown): Date | null {
  return typeof value === 'number' ? null : toJsDate(value);
}

/** "05 Mar 2026". */
export function formatDate(date: Date | null, missing = 'Date not set'): string {
  return formatShortDate(date) || missing;
}

/** Describes how far away a target date is: "2 days left", "Due today", "Overdue by 1 day". Empty if `days` is null. */
export function getRemainingDaysLabel(days: number | null, word: 'left' | 'remaining' = 'left'): string {
  if (days === null) return '';
  if (days === 0) return 'Due today';
  const span = formatCount(Math.abs(days), 'day');
  return days > 0 ? `${span} ${word}` : `Overdue by ${span}`;
}
