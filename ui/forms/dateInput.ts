import { normalizeDay } from '@/values/calendarDays';
import { formatShortDate } from '@/values/dateLabels';
import { toLocalDay } from '@/values/storedTimes';

/** Converts any date-like value to the format of forms: a calendar day as YYYY-MM-DD, or an empty string. */
export function toInputDateValue(value: unknown): string {
  return normalizeDay(value);
}

/**
 * Returns noon on the given day, in the device's time zone. Midnight could move to another day when the time zone or daylight
 * saving time changes.
 */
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
