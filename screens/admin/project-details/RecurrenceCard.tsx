import { UNKNOWN } from '@/screens/admin/shared/sources/SourceFailures';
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

/**
 * Renders nothing for a project without a repeat plan. `planned` contains the current plan, and `project` the plan as it was when
 * the project began.
 */
export function RecurrenceCard({ project, planned }: { project: Project; planned: Project | null }) {
  const service = planned ?? project;
  if (!isRecurringService(service)) return null;
  return (
    <AdminSectionCard title="Recurring Service">
      <LabelledRows
        rows={{
          Frequency: getRecurrenceFrequencyLabel(service.recurrenceFrequency),
          Cycle: service.recurringCycleLabel,
          'Next Run': planned ? formatTaskDate(toJsDate(findNextRunToShow(planned))) : UNKNOWN,
          'Plan Status': planned ? describePlanStatus(planned) : UNKNOWN,
          'Repeat Timing': getRecurrenceTimingLabel(service),
        }}
      />
    </AdminSectionCard>
  );
}
