import { toJsDate } from '@/values/calendarDays';
import { toDateByMillis } from '@/values/storedTimes';

// Formats dates for screens and for stored text. Dates must look the same on every device. So this file doesn't use `Intl`, whose
// month names differ between JavaScript engines.

export const MONTHS = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
] as const;

/** Formats any stored date like "05 Mar 2026". Returns an empty string if there is none. */
export function formatShortDate(value: unknown): string {
  const date = typeof value === 'number' ? toDateByMillis(value) : toJsDate(value);
  if (!date) return '';
  const day = String(date.getDate()).padStart(2, '0');
  return `${day} ${getMonthName(date).slice(0, 3)} ${date.getFullYear()}`;
}

/** Reformats the dates in text that the app itself has written: "2026-03-05" becomes "05 Mar 2026", like all other dates. */
export function formatDatesIn(text: string): string {
  return text.replace(
    /(^|[^\w-])(\d{4}-\d{2}-\d{2})(?![\w-])/g,
    (_, before: string, day: string) => before + (formatShortDate(day) || day),
  );
}

export function getMonthName(date: Date): string {
  return MONTHS[date.getMonth()]!;
}
