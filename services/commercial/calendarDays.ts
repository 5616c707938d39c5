import { formatLongDate } from '@/services/commercial/dateLabels';
import { readMoment, toLocalDay } from '@/services/storedTimes';

// What is agreed with a client runs by days, not by moments. A day is the local one at noon, where no change of the clocks
// and no rounding can turn it into another.

const WRITTEN_DAY = /^(\d{4})-(\d{2})-(\d{2})$/;

/** The moment of any stored date; a day that is written YYYY-MM-DD begins at noon here. */
export function toJsDate(value: unknown): Date | null {
  return readMoment(value, (text) => {
    const parts = WRITTEN_DAY.exec(text)?.slice(1).map(Number);
    if (!parts) return new Date(text);
    const [year = 0, month = 0, day = 0] = parts;
    return year && month && day ? new Date(year, month - 1, day, 12) : null;
  });
}

/** YYYY-MM-DD, or null without a date. */
export function toCalendarDateString(value: unknown): string | null {
  const date = toJsDate(value);
  return date && toLocalDay(date);
}

/** "March 5, 2026". */
export function formatDateLabel(value: unknown): string {
  return formatLongDate(toJsDate(value)) || 'No date';
}

export function startOfDay(date: Date): Date {
  return addDays(date, 0);
}

export function addDays(date: Date, days: number): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days, 12);
}

/** That day of a month, or its last day when the month is shorter. Months count on over the end of the year. */
export function toDayOfMonth(year: number, month: number, day: number): Date {
  const lastDay = new Date(year, month + 1, 0).getDate();
  return new Date(year, month, Math.min(Math.max(day, 1), lastDay), 12);
}
