import { readStaffTime } from '@/services/staff/storedValues';

const TIME = { hour: 'numeric', minute: '2-digit' } as const;

/** Making a format takes a hundred times as long as using it. */
function labelWith(options: Intl.DateTimeFormatOptions) {
  let known: { format: Intl.DateTimeFormat; offset: number } | undefined;
  return (value: unknown): string => {
    const time = readStaffTime(value);
    if (!time) return 'Not recorded';
    // A format keeps the time zone in which it was made, and a phone travels.
    const offset = new Date().getTimezoneOffset();
    if (known?.offset !== offset) known = { format: new Intl.DateTimeFormat(undefined, options), offset };
    return known.format.format(time);
  };
}

/** "9:05 AM", as the device writes it. */
export const formatAttendanceTime = labelWith(TIME);

/** "Mar 5, 9:05 AM", as the device writes it. */
export const formatAttendanceDateTime = labelWith({ month: 'short', day: 'numeric', ...TIME });

/** "7h 45m". */
export function formatAttendanceDuration(minutes: number | null | undefined): string {
  if (!minutes || minutes < 0) return 'Pending / incomplete';
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60];
  return [hours && `${hours}h`, rest && `${rest}m`].filter(Boolean).join(' ');
}

/** The mean of times of day, given as their sum in minutes after midnight. */
export function buildAverageTimeLabel(sumOfMinutes: number, count: number): string {
  // A day on which no clocks are changed.
  return count ? formatAttendanceTime(new Date(2001, 0, 15, 0, Math.round(sumOfMinutes / count))) : '—';
}
