import { View } from 'react-native';
import { DeliveryStageBar } from '@/screens/client/shared/delivery/DeliveryStageBar';
import { DeliveryTrackStep, LiveBadge } from '@/screens/client/shared/delivery/DeliveryTrackStep';
import { getStatusLook } from '@/screens/client/shared/delivery/statusLooks';
import type { ConcernIndex } from '@/screens/client/shared/delivery/workConcerns';
import { ScheduleChips } from '@/screens/client/shared/work/ScheduleChips';
import type { ActivityDetails } from '@/screens/client/task-details/activityData';
import { StateBadge } from '@/screens/client/task-details/StateBadge';
import { buildActivityTrackerSteps } from '@/screens/client/task-details/trackerSteps';
import { ConcernSignal } from '@/screens/shared/concerns/ConcernSignal';
import { getDaysLabel, getTaskPrimaryDate } from '@/services/work/activities/activitySchedule';
import { deriveOperationalTaskStatus, type OperationalTaskStatus } from '@/services/work/statusDerivation';
import { getOperationalStatusLabel } from '@/services/work/statusLabels';
import { MetaChip, MetaChips } from '@/ui/MetaChip';
import { Facts } from '@/ui/sections/Facts';
import { HeadCard } from '@/ui/sections/HeadCard';
import { Section } from '@/ui/sections/Section';
import { firstText } from '@/values/text';

/** Once the work is handed in, its planned day no longer counts. */
const COUNTING_DAYS: readonly OperationalTaskStatus[] = ['scheduled', 'in_progress', 'overdue'];

export function ActivityHead({ details, index }: { details: ActivityDetails; index: ConcernIndex }) {
  const { task, state, jobTitle, projectTitle, phases, siblings } = details;
  const status = deriveOperationalTaskStatus(task);
  return (
    <HeadCard
      icon="layers"
      eyebrow="Current Activity"
      title={firstText(task.title, 'Untitled Activity')}
      text={`${jobTitle} • ${projectTitle || 'Project'}`}
      badge={<StateBadge state={state} />}
    >
      <MetaChips>
        <ScheduleChips task={task} />
        <MetaChip
          {...getStatusLook(state === 'current' ? 'pending' : state)}
          label={
            COUNTING_DAYS.includes(status)
              ? getDaysLabel(getTaskPrimaryDate(task))
              : getOperationalStatusLabel(status, 'client')
          }
        />
      </MetaChips>
      <Facts
        facts={{ 'Work phases completed': countDone(phases), 'Activities completed': countDone(siblings) }}
      />
      <ConcernSignal audience="client" signal={index.getForTask(task.id)} />
    </HeadCard>
  );
}

/** "2/5". */
function countDone(rows: readonly { state: string }[]): string {
  return `${rows.filter(({ state }) => state === 'completed').length}/${rows.length}`;
}

export function ActivityTracker({ details: { task, state } }: { details: ActivityDetails }) {
  const steps = buildActivityTrackerSteps(task, state);
  return (
    <Section
      icon="activity"
      title="Activity Tracker"
      subtitle="Live status updates for this activity, like a delivery tracker."
      aside={<LiveBadge label="TRACKING" />}
    >
      <DeliveryStageBar variant="activity" value={state} />
      <View>
        {steps.map((step, place) => (
          <DeliveryTrackStep key={step.label} marksDone item={step} isLast={place === steps.length - 1} />
        ))}
      </View>
    </Section>
  );
}
