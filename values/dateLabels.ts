import { toDate } from '@/values/storedTimes';

// Dates as they are stored in texts. They are the same on every device: even short month names differ between
// JavaScript engines.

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

/** "05 Mar 2026"; empty without a date. */
export function formatShortDate(value: unknown): string {
  const date = toDate(value);
  if (!date) return '';
  const day = String(date.getDate()).padStart(2, '0');
  return `${day} ${getMonthName(date).slice(0, 3)} ${date.getFullYear()}`;
}

/** "March 5, 2026"; empty without a date. */
export function formatLongDate(value: unknown): string {
  const date = toDate(value);
  return date ? `${getMonthName(date)} ${date.getDate()}, ${date.getFullYear()}` : '';
}

export function getMonthName(date: Date): string {
  return MONTHS[date.getMonth()]!;
}
