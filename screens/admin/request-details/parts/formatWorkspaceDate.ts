import { toJsDate, toWrittenDay } from '@/values/calendarDays';
import { formatShortDate } from '@/values/dateLabels';

/** Formats a date in any stored format, without the time of day. */
export function formatWorkspaceDate(value: unknown): string {
  return formatShortDate(toJsDate(toWrittenDay(value))) || 'No date';
}
