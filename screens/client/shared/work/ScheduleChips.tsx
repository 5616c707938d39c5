import { getTaskPrimaryDate, formatTaskSchedule } from '@/services/work/activities/activitySchedule';
import type { Row } from '@/session/reads';
import { MetaChip } from '@/ui/MetaChip';

/** An activity's day and time, for a row of `MetaChips`. */
export function ScheduleChips({ task, noDate = 'No date' }: { task: Row; noDate?: string }) {
  const { dateLabel, timeLabel } = formatTaskSchedule(task);
  return (
    <>
      <MetaChip icon="calendar" label={getTaskPrimaryDate(task) ? dateLabel : noDate} />
      <MetaChip icon="clock" label={timeLabel} />
    </>
  );
}
