import { StatusBadge } from '@/screens/client/shared/delivery/StatusBadge';
import type { ClientProjectSummary } from '@/screens/client/shared/experience/projectSummaries';
import { formatClientDate } from '@/screens/client/shared/work/workLabels';
import { ConcernSignal, type ConcernSignalProps } from '@/screens/shared/concerns/ConcernSignal';
import { getClientProjectStatus, getProjectTitle } from '@/services/commercial/projects/projectRecord';
import { ProgressBar } from '@/ui/ProgressBar';
import { Facts } from '@/ui/sections/Facts';
import { HeadCard } from '@/ui/sections/HeadCard';
import { Remark } from '@/ui/sections/Remark';
import { Text } from '@/ui/Text';
import { normalizeText } from '@/values/text';

interface ProjectHeaderProps {
  summary: ClientProjectSummary;
  concernSignal: ConcernSignalProps['signal'];
}

export function ProjectHeader({ summary, concernSignal }: ProjectHeaderProps) {
  const { project, progressPercent } = summary;
  const note = normalizeText(project.completionMessage);
  return (
    <HeadCard
      eyebrow="Selected Project"
      title={getProjectTitle(project)}
      badge={<StatusBadge status={getClientProjectStatus(project)} />}
    >
      <Facts
        facts={{
          Target: formatClientDate(project.targetCompletionDate || null),
          Progress: `${progressPercent}%`,
        }}
      />
      <ProgressBar percent={progressPercent} label="Progress of the selected project" />
      <ConcernSignal signal={concernSignal} audience="client" />
      {note !== '' && (
        <Remark title="Completion note">
          <Text kind="small" muted>
            {note}
          </Text>
        </Remark>
      )}
    </HeadCard>
  );
}
