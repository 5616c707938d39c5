import { formatTimeOfDay, formatWhen } from '@/values/deviceTimes';

const NOT_RECORDED = 'Not recorded';

/** "9:05 AM", as the device writes it. */
export function formatAttendanceTime(value: unknown): string {
  return formatTimeOfDay(value) || NOT_RECORDED;
}

export function formatAttendanceDateTime(value: unknown): string {
  return formatWhen(value) || NOT_RECORDED;
}

/** "7h 45m". */
export function formatAttendanceDuration(minutes: number | null | undefined): string {
  if (!minutes || minutes < 0) return 'Pending / incomplete';
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60];
  return [hours && `${hours}h`, rest && `${rest}m`].filter(Boolean).join(' ');
}

/** The average of several times of day, given as their sum in minutes after midnight. */
export function buildAverageTimeLabel(sumOfMinutes: number, count: number): string {
  // Any day on which the clocks don't change.
  return count ? formatAttendanceTime(new Date(2001, 0, 15, 0, Math.round(sumOfMinutes / count))) : '—';
}
