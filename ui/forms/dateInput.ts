import { toWrittenDay } from '@/values/calendarDays';
import { formatShortDate } from '@/values/dateLabels';
import { toLocalDay } from '@/values/storedTimes';

/** Any date-like value as forms keep it: YYYY-MM-DD, a calendar day without time or zone, or the empty text. */
export function toInputDateValue(value: unknown): string {
  return toWrittenDay(value);
}

/** The day at noon on this device. No time zone and no change of the clocks moves that to another day. */
export function fromInputDateValue(value: unknown): Date | null {
  const [year, month, day] = toInputDateValue(value).split('-').map(Number);
  return year && month && day ? new Date(year, month - 1, day, 12) : null;
}

export function todayInputDate(): string {
  return toLocalDay(new Date());
}

export function formatReadableInputDate(value: unknown, fallback = 'Select a date'): string {
  return formatShortDate(fromInputDateValue(value)) || fallback;
}
