import { View } from 'react-native';
import type { Row } from '@/records/storedRecords';
import { getProjectCategory, getProjectDescription } from '@/screens/client/project-details/projectData';
import { DeliveryStageBar } from '@/screens/client/shared/delivery/DeliveryStageBar';
import { StatusBadge } from '@/screens/client/shared/delivery/StatusBadge';
import { getStatusLook } from '@/screens/client/shared/delivery/statusLooks';
import type { ClientProjectSummary } from '@/screens/client/shared/experience/projectSummaries';
import { formatClientDate } from '@/screens/client/shared/work/workLabels';
import {
  getClientProjectStatus,
  getProjectTitle,
  type ProjectLike,
} from '@/services/commercial/projects/projectRecord';
import {
  getRecurrenceFrequencyLabel,
  getRecurrenceTimingLabel,
  isRecurringService,
} from '@/services/commercial/renewals/recurrence';
import { describePlanStatus, findNextRunToShow } from '@/services/commercial/renewals/renewalPreview';
import { MetaChip, MetaChips } from '@/ui/MetaChip';
import { ProgressBar } from '@/ui/ProgressBar';
import { CounterStrip } from '@/ui/sections/CounterStrip';
import { HeadCard } from '@/ui/sections/HeadCard';
import { LabelledRows } from '@/ui/sections/LabelledRows';
import { Section } from '@/ui/sections/Section';
import { lines } from '@/ui/styles/lines';
import { normalizeText } from '@/values/text';

export function ProjectHead({ summary }: { summary: ClientProjectSummary }) {
  const { project, progressPercent } = summary;
  const status = getClientProjectStatus(project);
  return (
    <>
      <HeadCard
        eyebrow={getProjectCategory(project)}
        title={getProjectTitle(project)}
        text={getProjectDescription(project)}
        badge={<StatusBadge status={status} />}
      >
        <MetaChips>
          <MetaChip icon="calendar" label={formatClientDate(project.targetCompletionDate || null)} />
          <MetaChip icon="activity" label={`${progressPercent}% complete`} />
        </MetaChips>
        <View style={lines.stack}>
          <ProgressBar percent={progressPercent} label="Project progress" />
          <DeliveryStageBar variant="project" value={status} />
        </View>
      </HeadCard>
      <CounterStrip
        counters={[
          { label: 'Work Phases', count: summary.jobs.length },
          { label: 'Activities', count: summary.tasks.length },
          { label: 'Completed', count: summary.completedTasks },
          { label: 'Active', count: summary.currentTasks + summary.overdueTasks },
        ]}
      />
    </>
  );
}

export function ProjectSnapshot({ project }: { project: Row<'projects'> }) {
  return (
    <Section title="Project Snapshot">
      <LabelledRows
        rows={{
          'Service Type': getProjectCategory(project),
          Status: getStatusLook(getClientProjectStatus(project)).label,
        }}
      />
    </Section>
  );
}

export function RepeatingService({ project }: { project: ProjectLike }) {
  if (!isRecurringService(project)) return null;
  return (
    <Section title="Repeating Service">
      <LabelledRows
        rows={{
          Frequency: getRecurrenceFrequencyLabel(project.recurrenceFrequency),
          Cycle: normalizeText(project.recurringCycleLabel),
          'Next run': formatClientDate(findNextRunToShow(project)),
          'Plan status': describePlanStatus(project),
          'Repeat timing': getRecurrenceTimingLabel(project),
        }}
      />
    </Section>
  );
}
