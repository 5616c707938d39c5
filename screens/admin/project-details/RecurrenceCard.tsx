import type { Project } from '@/services/commercial/projects/projectRecord';
import {
  getRecurrenceFrequencyLabel,
  getRecurrenceTimingLabel,
  isRecurringService,
} from '@/services/commercial/renewals/recurrence';
import { describePlanStatus, findNextRunToShow } from '@/services/commercial/renewals/renewalPreview';
import { formatTaskDate } from '@/services/work/activities/activitySchedule';
import { AdminSectionCard } from '@/ui/admin/AdminSectionCard';
import { LabelledRows } from '@/ui/sections/LabelledRows';
import { toJsDate } from '@/values/calendarDays';

/** Nothing for a project that isn't repeated. */
export function RecurrenceCard({ project }: { project: Project }) {
  if (!isRecurringService(project)) return null;
  const nextRun = findNextRunToShow(project);
  return (
    <AdminSectionCard title="Recurring Service">
      <LabelledRows
        rows={{
          Frequency: getRecurrenceFrequencyLabel(project.recurrenceFrequency),
          Cycle: project.recurringCycleLabel,
          'Next Run': formatTaskDate(toJsDate(nextRun)),
          'Plan Status': describePlanStatus(project),
          'Repeat Timing': getRecurrenceTimingLabel(project),
        }}
      />
    </AdminSectionCard>
  );
}
