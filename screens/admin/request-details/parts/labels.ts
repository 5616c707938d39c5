import { toJsDate, toWrittenDay } from '@/values/calendarDays';
import { formatShortDate } from '@/values/dateLabels';

/** The day of any stored date. */
export function formatWorkspaceDate(value: unknown): string {
  return formatShortDate(toJsDate(toWrittenDay(value))) || 'No date';
}
