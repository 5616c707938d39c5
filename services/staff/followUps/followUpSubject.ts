import { getAttendanceDayKey, readDayKey } from '@/services/staff/attendance/attendanceCalendar';
import { formatShortDate } from '@/values/dateLabels';
import { normalizeText } from '@/values/text';

/** The subject of a day's thread. `findAttendanceDay` reads the day back from it. */
export function getAttendanceFollowUpSubject(dayKey: string): string {
  return `Attendance follow-up for ${dayKey}`;
}

/** The day that a thread's subject names; empty for any other thread. */
export function findAttendanceDay(subject: unknown): string {
  const [, dayKey = ''] = /Attendance follow-up for (\d{4}-\d{2}-\d{2})/i.exec(normalizeText(subject)) ?? [];
  const day = readDayKey(dayKey);
  // Staff write subjects too, and "November 53" would be read as a day of December.
  return day && getAttendanceDayKey(day) === dayKey ? dayKey : '';
}

/** How a thread's subject reads: the day in it is written as all dates are. */
export function describeSubject(subject: string): string {
  const day = findAttendanceDay(subject);
  return day ? subject.replace(day, formatShortDate(day)) : subject;
}
