import { StyleSheet } from 'react-native';
import { Panel } from '@/screens/client/projects/workspace/Panel';
import {
  buildProjectDeliverables,
  formatDeliverableTitle,
  formatDeliverableType,
  type ProjectDeliverable,
} from '@/screens/client/projects/workspace/projectDeliverables';
import type { ClientExperienceData } from '@/screens/client/shared/experience/experienceData';
import type { ClientProjectSummary } from '@/screens/client/shared/experience/projectSummaries';
import { formatClientDate } from '@/screens/client/shared/work/workLabels';
import { AdminEmptyState } from '@/ui/admin/AdminEmptyState';
import { Icon } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { LinkRow } from '@/ui/lists/LinkRow';
import { LoadMoreBar } from '@/ui/lists/LoadMoreBar';
import { RowGroup } from '@/ui/lists/RowGroup';
import { useLocalPagination } from '@/ui/lists/useLocalPagination';
import { Text } from '@/ui/Text';
import { useAppTheme } from '@/ui/theme/theme';

const PAGE_SIZE = 8;

interface DeliverablesPanelProps {
  summary?: ClientProjectSummary;
  data: ClientExperienceData;
}

export function DeliverablesPanel({ summary, data }: DeliverablesPanelProps) {
  const { colors } = useAppTheme();
  const files = buildProjectDeliverables(summary, data);
  const list = useLocalPagination(files, PAGE_SIZE, { resetKey: summary?.project.id });
  return (
    <Panel
      title="Reports & Files"
      text="Reports, certificates, completion files, and approved files."
      icon={<IconTile icon="file-text" />}
    >
      {files.length > 0 ? (
        <>
          <RowGroup>
            {list.visibleItems.map((item) => (
              <DeliverableRow key={item.id} item={item} />
            ))}
          </RowGroup>
          <LoadMoreBar list={list} things="files" />
        </>
      ) : (
        <AdminEmptyState
          icon={<Icon name="file" color={colors.brandDark} />}
          title="No files released yet"
          description="Reports, certificates, and approved files will appear here once Tavrel releases them."
        />
      )}
    </Panel>
  );
}

function DeliverableRow({ item: { title, type, date, taskTitle } }: { item: ProjectDeliverable }) {
  const { colors } = useAppTheme();
  return (
    <LinkRow to="/(client)/outputs" start={<IconTile icon="file" />}>
      <Text numberOfLines={2} style={styles.title}>
        {formatDeliverableTitle(title)}
      </Text>
      <Text kind="caption" style={{ color: colors.muted }}>
        {`${formatDeliverableType(type)} • ${date ? formatClientDate(date) : 'Recently released'}`}
      </Text>
      {taskTitle !== '' && (
        <Text kind="caption" numberOfLines={2} style={{ color: colors.soft }}>
          {`Related activity: ${taskTitle}`}
        </Text>
      )}
    </LinkRow>
  );
}

const styles = StyleSheet.create({ title: { fontWeight: '600' } });
