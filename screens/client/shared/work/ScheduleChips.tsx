import type { ScheduleTaskLike } from '@/services/work/activities/activityRecord';
import { getTaskPrimaryDate, formatTaskSchedule } from '@/services/work/activities/activitySchedule';
import { MetaChip } from '@/ui/MetaChip';

/** An activity's day and time, for a row of `MetaChips`. */
export function ScheduleChips({ task, noDate = 'No date' }: { task: ScheduleTaskLike; noDate?: string }) {
  const { dateLabel, timeLabel } = formatTaskSchedule(task);
  return (
    <>
      <MetaChip icon="calendar" label={getTaskPrimaryDate(task) ? dateLabel : noDate} />
      <MetaChip icon="clock" label={timeLabel} />
    </>
  );
}
