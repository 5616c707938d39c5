import { toMillis } from '@/values/storedTimes';

// Times in the device's own format. Each function returns the empty text for what isn't a time.

const TIME = { hour: 'numeric', minute: '2-digit' } as const;
const DAY_AND_TIME = { month: 'short', day: 'numeric', ...TIME } as const;

/** Creating a format takes a hundred times as long as using it. */
function formatWith(options: Intl.DateTimeFormatOptions) {
  let known: { format: Intl.DateTimeFormat; offset: number } | undefined;
  return (value: unknown): string => {
    const time = new Date(toMillis(value));
    if (!time.getTime()) return '';
    // A format keeps the time zone in which it was created, and a phone travels.
    const offset = new Date().getTimezoneOffset();
    if (known?.offset !== offset) known = { format: new Intl.DateTimeFormat(undefined, options), offset };
    return known.format.format(time);
  };
}

/** "9:05 AM". */
export const formatTimeOfDay = formatWith(TIME);

/** "Mar 5, 2026". */
export const formatDayWithYear = formatWith({ year: 'numeric', month: 'short', day: 'numeric' });

/** "Mar 5, 9:05 AM". */
export const formatWhen = formatWith(DAY_AND_TIME);

/** "Mar 5, 2026, 9:05 AM". */
export const formatWhenWithYear = formatWith({ year: 'numeric', ...DAY_AND_TIME });

/** "Mar", "5" and "Thu": the parts of a calendar's leaf. */
export const formatMonth = formatWith({ month: 'short' });
export const formatDayOfMonth = formatWith({ day: 'numeric' });
export const formatWeekday = formatWith({ weekday: 'short' });

/** "Thursday, March 5". */
export const formatWholeDay = formatWith({ weekday: 'long', day: 'numeric', month: 'long' });
