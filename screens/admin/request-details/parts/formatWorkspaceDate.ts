import { toJsDate, normalizeDay } from '@/values/calendarDays';
import { formatShortDate } from '@/values/dateLabels';

/** Returns a readable date without the time of day. Accepts all formats in which dates are stored. */
export function formatWorkspaceDate(value: unknown): string {
  return formatShortDate(toJsDate(normalizeDay(value))) || 'No date';
}
