import { toJsDate, toWrittenDay } from '@/values/calendarDays';
import { formatDayWithYear } from '@/values/deviceTimes';

/** The day of any stored date in the device's format, such as "5 Mar 2026". */
export function formatWorkspaceDate(value: unknown): string {
  return formatDayWithYear(toJsDate(toWrittenDay(value))) || 'No date';
}
