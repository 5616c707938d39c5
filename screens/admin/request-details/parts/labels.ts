import { toJsDate, toWrittenDay } from '@/values/calendarDays';
import { countOf } from '@/values/counts';

/** The day of any stored date, as the device writes it: "5 Mar 2026". */
export function formatWorkspaceDate(value: unknown): string {
  const day = toJsDate(toWrittenDay(value));
  return day?.toLocaleDateString(undefined, { year: 'numeric', month: 'short', day: 'numeric' }) ?? 'No date';
}

/** Counted from today. Clients read "days left", of a count that was stored. */
export function remainingDaysLabel(days: number | null): string {
  if (days === null) return 'No target date set';
  if (days === 0) return 'Due today';
  const span = countOf(Math.abs(days), 'day');
  return days > 0 ? `${span} remaining` : `Overdue by ${span}`;
}
