import { StyleSheet, View } from 'react-native';
import type { ExecutionHistoryEntry } from '@/services/work/activities/activityRecord';
import { openWebAddress } from '@/session/files/openWebAddress';
import { useAppTheme } from '@/shell/theme';
import { Text } from '@/ui/Text';
import { FileLink } from '@/ui/files/FileLink';
import { radius, space } from '@/ui/layout';
import { PaginationBar } from '@/ui/lists/PaginationBar';
import { useLocalPagination } from '@/ui/lists/useLocalPagination';
import { Section } from '@/ui/sections/Section';
import { TrailEntry } from '@/ui/sections/TrailEntry';
import { formatWhenWithYear } from '@/values/deviceTimes';
import { toStatusWords } from '@/values/statusWords';

/** Staff have words of their own for the steps; the administrators' differ. */
const STEP_LABELS = new Map([
  ['staff_assignment', 'Activity assigned'],
  ['staff_started', 'Work started'],
  ['staff_submission', 'Submitted for review'],
  ['staff_resubmission', 'Resubmitted for review'],
  ['staff_correction_submission', 'Correction submitted'],
  ['admin_revision_requested', 'Revision requested'],
  ['admin_approval', 'Completion approved'],
  ['admin_approval_reopened', 'Approved completion reopened'],
  ['admin_override', 'Emergency override'],
  ['override_reopened', 'Emergency override reopened'],
  ['task_rescheduled', 'Activity rescheduled'],
  ['task_updated', 'Activity updated'],
  ['correction_requested', 'Correction opened'],
  ['correction_resolved', 'Correction resolved'],
]);

/** `history` is newest first; its first steps show first. */
export function HistoryCard({ history }: { history: readonly ExecutionHistoryEntry[] }) {
  const { colors } = useAppTheme();
  const list = useLocalPagination(history, 5, { fromEnd: true });
  return (
    <Section
      title="Workflow History"
      subtitle="Structured trail for assignment, start, submission, revision, approval, and correction activity."
    >
      {history.length === 0 ? (
        <Text kind="small" style={[styles.empty, { backgroundColor: colors.surface, color: colors.muted }]}>
          No structured history has been recorded yet.
        </Text>
      ) : (
        <>
          <View>
            {list.visibleItems.map((entry, index) => (
              <Step key={entry.id || index} entry={entry} isLast={index === list.visibleItems.length - 1} />
            ))}
          </View>
          <PaginationBar
            summary={`Showing ${list.rangeStart}-${list.rangeEnd} of ${list.totalItems} workflow updates`}
            primaryLabel={list.hasMore ? 'View all history' : undefined}
            onPrimaryPress={list.loadMore}
            secondaryLabel={list.hasPrevious ? 'Show less' : undefined}
            onSecondaryPress={list.showLess}
          />
        </>
      )}
    </Section>
  );
}

function Step({ entry, isLast }: { entry: ExecutionHistoryEntry; isLast: boolean }) {
  const { colors } = useAppTheme();
  const { type, actorRole, notes, reportName, reportUrl, createdAt } = entry;
  return (
    <TrailEntry
      title={STEP_LABELS.get(type) ?? toStatusWords(type)}
      time={formatWhenWithYear(createdAt) || 'No date'}
      isLast={isLast}
    >
      <Text kind="eyebrow" style={{ color: colors.soft }}>
        {actorRole || 'system'}
      </Text>
      {notes ? (
        <Text kind="small" style={{ color: colors.muted }}>
          {notes}
        </Text>
      ) : null}
      {reportName ? (
        <View style={styles.report}>
          <FileLink name={reportName} note="Report/evidence" onPress={() => openReport(reportUrl)} />
        </View>
      ) : null}
    </TrailEntry>
  );
}

function openReport(address: string | null) {
  if (address)
    openWebAddress(address).catch((error: unknown) => console.warn('Open staff report error:', error));
}

const styles = StyleSheet.create({
  empty: { padding: space.md, borderRadius: radius.md },
  report: { marginTop: 6 },
});
