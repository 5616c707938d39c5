import { normalizeText } from '@/session/text';
import { toLocalDay } from '@/services/commercial/quotations/quotationDates';
import type { Job } from '@/services/work/phases/workPhaseRecord';
import type { ScheduleTask } from '@/services/work/activities/activityRecord';
import type { Loosely } from '@/services/recordShape';

// Reads whatever is stored: texts, times, days and money, and puts activities and work phases in order. Nothing here
// fails; what can't be read has a fallback.

/** When an activity takes place if nobody said a time. */
export const TRACKER_DEFAULT_TIME = '10:00 AM';

const DAY = 86_400_000;

interface TimeOptions {
  defaultTimeLabel?: string;
  /** Says behind the default time that it is one. */
  showDefaultLabelSuffix?: boolean;
}

/** "In Progress", "in-progress" and "in_progress" are one status. */
export function normalizeStatusValue(value: unknown): string {
  // Nearly all are stored that way, and long lists read thousands.
  if (typeof value === 'string' && /^[a-z_]*$/.test(value)) return value;
  return normalizeText(value)
    .toLowerCase()
    .replace(/[\s-]+/g, '_');
}

/** A timestamp, a date, `{ seconds }`, milliseconds or an ISO text; null for nothing and for what is no time. */
export function toDate(value: unknown): Date | null {
  if (!value) return null;
  if (value instanceof Date) return value;
  if (typeof value === 'string' || typeof value === 'number') return validDate(new Date(value));
  if (typeof value !== 'object') return null;
  if ('toDate' in value && typeof value.toDate === 'function') return value.toDate() as Date;
  if ('seconds' in value && typeof value.seconds === 'number')
    return validDate(new Date(value.seconds * 1000));
  return null;
}

function validDate(date: Date): Date | null {
  return Number.isNaN(date.getTime()) ? null : date;
}

/** The moment for which an activity is planned. */
export function getTaskPrimaryDate(task: Loosely<ScheduleTask> | null | undefined): Date | null {
  return toDate(task?.scheduledDate) ?? toDate(task?.scheduledFor);
}

/** The device's calendar day as YYYY-MM-DD, empty without a date. */
export function toDateKey(value: unknown): string {
  const date = toDate(value);
  return date ? toLocalDay(date) : '';
}

export function isSameDay(one: unknown, other: unknown): boolean {
  const day = toDateKey(one);
  return day !== '' && day === toDateKey(other);
}

export function formatTaskDate(value: unknown): string {
  const date = toDate(value);
  return date
    ? date.toLocaleDateString(undefined, { day: 'numeric', month: 'short', year: 'numeric' })
    : 'No date';
}

/** A time that somebody wrote stands as written; else the date's own time, unless that is midnight. */
export function formatTaskTime(time: unknown, value: unknown, options: TimeOptions = {}): string {
  const written = normalizeText(time);
  if (written) return written;
  const date = toDate(value);
  if (date && (date.getHours() || date.getMinutes() || date.getSeconds())) {
    return date.toLocaleTimeString(undefined, { hour: 'numeric', minute: '2-digit' });
  }
  const label = options.defaultTimeLabel || TRACKER_DEFAULT_TIME;
  return options.showDefaultLabelSuffix ? `${label} (default)` : label;
}

export function formatTaskSchedule(
  task: Loosely<ScheduleTask> | null | undefined,
  options: TimeOptions = {},
) {
  const date = getTaskPrimaryDate(task);
  const dateLabel = formatTaskDate(date);
  const timeLabel = formatTaskTime(task?.scheduledTime, date, options);
  return { dateLabel, timeLabel, combinedLabel: `${dateLabel} • ${timeLabel}` };
}

interface TimeOfDay {
  hours: number;
  minutes: number;
}

/** "9am", "9:05 PM" and "21:05"; null for any other text. */
export function parseTimeLabel(value: unknown): TimeOfDay | null {
  const text = normalizeText(value).toUpperCase();
  const twelve = /^(\d{1,2})(?::(\d{2}))?\s*(AM|PM)$/.exec(text);
  if (twelve) {
    const [hour, minutes] = [Number(twelve[1]), Number(twelve[2] ?? 0)];
    if (hour < 1 || hour > 12 || minutes > 59) return null;
    return { hours: (hour % 12) + (twelve[3] === 'PM' ? 12 : 0), minutes };
  }
  const twentyFour = /^([01]?\d|2[0-3]):([0-5]\d)$/.exec(text);
  return twentyFour ? { hours: Number(twentyFour[1]), minutes: Number(twentyFour[2]) } : null;
}

/** "9:05 AM"; midnight is 12:00 AM and noon 12:00 PM. */
export function formatTimeLabel(hours: number, minutes: number): string {
  const hour = Math.min(Math.max(hours, 0), 23);
  const minute = Math.min(Math.max(minutes, 0), 59);
  return `${hour % 12 || 12}:${String(minute).padStart(2, '0')} ${hour < 12 ? 'AM' : 'PM'}`;
}

/** What is stored for a typed time. Free text such as "after lunch" stays as typed. */
export function normalizeTaskTimeInput(value: unknown, options: TimeOptions = {}): string {
  const text = normalizeText(value);
  if (!text) return options.defaultTimeLabel || TRACKER_DEFAULT_TIME;
  const time = parseTimeLabel(text);
  return time ? formatTimeLabel(time.hours, time.minutes) : text;
}

/** The local moment of a day (YYYY-MM-DD) and a typed time; null when one of them is none. */
export function buildScheduledDateTime(day: unknown, time: unknown, options: TimeOptions = {}): Date | null {
  const parts = /^(\d{4})-(\d{2})-(\d{2})$/.exec(normalizeText(day));
  const clock = parseTimeLabel(normalizeTaskTimeInput(time, options));
  if (!parts || !clock) return null;
  const date = new Date(Number(parts[1]), Number(parts[2]) - 1, Number(parts[3]), clock.hours, clock.minutes);
  // The calendar rolls the 30th of February over into March.
  return toDateKey(date) === parts[0] ? date : null;
}

/** Calendar days from today to that day; negative in the past, null without a date. */
export function daysFromNow(value: unknown, now: Date = new Date()): number | null {
  const date = toDate(value);
  return date ? calendarDay(date) - calendarDay(now) : null;
}

/** Numbers the calendar days of this device, so that days count alike when the clocks change. */
function calendarDay(date: Date): number {
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY;
}

export function getDaysLabel(value: unknown, now: Date = new Date()): string {
  const days = daysFromNow(value, now);
  if (days === null) return 'No schedule';
  if (days === 0) return 'Today';
  const count = Math.abs(days);
  return `${count} ${count === 1 ? 'day' : 'days'} ${days > 0 ? 'left' : 'overdue'}`;
}

/** By planned moment, then by title; activities without a date come last. */
export function sortTasksBySchedule<Task extends Loosely<ScheduleTask>>(tasks: readonly Task[]): Task[] {
  return sortByRank(tasks, (task) => getTaskPrimaryDate(task)?.getTime() ?? Infinity);
}

/** By place in the project, then by title; work phases without a place come last. */
export function sortJobsByOrder<Phase extends Loosely<Job>>(jobs: readonly Phase[]): Phase[] {
  return sortByRank(jobs, (job) => (typeof job.sortOrder === 'number' ? job.sortOrder : Infinity));
}

export function sortByRank<Item extends { title?: unknown }>(
  items: readonly Item[],
  rankOf: (item: Item) => number,
) {
  return items
    .map((item) => ({ item, rank: rankOf(item) }))
    .sort((one, other) =>
      one.rank === other.rank
        ? normalizeText(one.item.title).localeCompare(normalizeText(other.item.title))
        : one.rank - other.rank,
    )
    .map(({ item }) => item);
}

export function getTasksForJob<Task extends Loosely<ScheduleTask>>(
  jobId: unknown,
  tasks: readonly Task[],
): Task[] {
  const id = normalizeText(jobId);
  return id ? sortTasksBySchedule(tasks.filter((task) => normalizeText(task.jobId) === id)) : [];
}

export function getTasksForDate<Task extends Loosely<ScheduleTask>>(
  day: unknown,
  tasks: readonly Task[],
): Task[] {
  return sortTasksBySchedule(tasks.filter((task) => isSameDay(getTaskPrimaryDate(task), day)));
}

export function getLatestUpdateText(task: Loosely<ScheduleTask> | null | undefined): string {
  return normalizeText(task?.statusOverrideReason) || normalizeText(task?.notes) || 'No update available.';
}

/** Old schedules of whole projects lie in the same collection as the activities. */
export function isLegacyProjectScheduleRecord(row: Loosely<ScheduleTask> | null | undefined): boolean {
  if (!row) return false;
  if (['project', 'job', 'request'].includes(normalizeStatusValue(row.scheduleType))) return true;
  const isWork = normalizeText(row.jobId) !== '' || getTaskPrimaryDate(row) !== null;
  const describesProject =
    toDate(row.targetCompletionDate) !== null ||
    [row.scopeSummary, row.executionPlan, row.estimatedCost].some((value) => normalizeText(value) !== '');
  return !isWork && describesProject;
}

export function isProjectScheduleTask(row: Loosely<ScheduleTask> | null | undefined): boolean {
  return Boolean(row) && !isLegacyProjectScheduleRecord(row);
}

export function formatMoney(amount: unknown, currencyCode?: unknown): string {
  if (amount === null || amount === undefined || amount === '') return 'Quotation not available';
  const code = normalizeText(currencyCode);
  const value = typeof amount === 'number' ? amount : Number(normalizeText(amount).replaceAll(',', ''));
  if (Number.isNaN(value)) return `${code} ${normalizeText(amount)}`.trim();
  try {
    return value.toLocaleString(undefined, {
      style: 'currency',
      currency: code || 'NGN',
      minimumFractionDigits: 0,
      maximumFractionDigits: 0,
    });
  } catch {
    return `${code} ${value}`.trim();
  }
}
