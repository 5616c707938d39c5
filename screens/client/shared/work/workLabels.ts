import type { ScheduleTaskLike } from '@/services/work/activities/activityRecord';
import { formatTaskDate, getTaskPrimaryDate } from '@/services/work/activities/activitySchedule';
import { toJsDate } from '@/values/calendarDays';
import { toDate } from '@/values/storedTimes';

/** The day as this device writes it. A text that is no date, like "next week", stands as it is. */
export function formatClientDate(value: unknown, missing = 'Not scheduled'): string {
  const isText = typeof value === 'string';
  const date = isText ? toJsDate(value) : toDate(value);
  if (date) return formatTaskDate(date);
  return isText ? value : missing;
}

export function getClientTaskDateLabel(task?: ScheduleTaskLike | null, missing?: string): string {
  return formatClientDate(getTaskPrimaryDate(task) ?? (task?.scheduledDate || task?.scheduledFor), missing);
}
