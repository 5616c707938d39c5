import { View } from 'react-native';
import { TrailEntry } from '@/ui/sections/TrailEntry';
import { toDateTimeLabel } from '@/services/commercial/billing/billingLabels';
import { getTaskExecutionHistory, type ScheduleTask } from '@/services/work/activities/activityRecord';
import { useAppTheme } from '@/shell/theme';
import { Text } from '@/ui/Text';
import { AdminSectionCard } from '@/ui/admin/AdminSectionCard';
import { PaginationBar } from '@/ui/lists/PaginationBar';
import { useLocalPagination } from '@/ui/lists/useLocalPagination';
import { toStatusWords } from '@/values/statusWords';

const TITLES = new Map(
  Object.entries({
    staff_started: 'Staff started work',
    staff_correction_submission: 'Correction submitted',
    admin_revision_requested: 'Revision requested',
    admin_approval: 'Admin approved completion',
    admin_approval_reopened: 'Approved completion reopened',
    admin_override: 'Emergency admin override',
    override_reopened: 'Emergency override reopened',
    task_created: 'Activity created',
    task_rescheduled: 'Activity rescheduled',
    task_updated: 'Activity updated',
    correction_requested: 'Formal correction opened',
    correction_resolved: 'Formal correction resolved',
    task_redelegated: 'Activity redelegated',
    job_report_uploaded: 'Project Task report uploaded',
  }),
);

/** The other types read well as they are: "Staff assignment". */
function formatExecutionHistoryType(type: string): string {
  return TITLES.get(type) ?? (toStatusWords(type) || 'Workflow update');
}

function nameActor(role: string): string {
  if (role === 'admin') return 'Admin action';
  return role === 'staff' ? 'Staff action' : 'System action';
}

/** Newest first, and unfolded from its beginning: the first five steps, then the later ones above them. */
export function WorkflowHistory({ task }: { task: ScheduleTask }) {
  const { colors } = useAppTheme();
  const history = getTaskExecutionHistory(task);
  const list = useLocalPagination(history, 5, { fromEnd: true, resetKey: `${task.id}|${history.length}` });
  return (
    <AdminSectionCard
      title="Workflow History"
      subtitle="Professional trail for assignment, submission, revision, approval, resubmission, override, and correction activity."
    >
      {history.length === 0 ? (
        <Text style={{ color: colors.muted }}>No structured workflow history has been recorded yet.</Text>
      ) : (
        <>
          <View>
            {list.visibleItems.map(({ id, type, createdAt, actorRole, notes, reportName }, index, shown) => (
              <TrailEntry
                key={id || index}
                title={formatExecutionHistoryType(type)}
                time={createdAt ? toDateTimeLabel(createdAt) : 'No date'}
                isLast={index === shown.length - 1}
              >
                <Text kind="caption" style={{ color: colors.soft }}>
                  {nameActor(actorRole)}
                </Text>
                {notes ? (
                  <Text kind="small" style={{ color: colors.muted }}>
                    {notes}
                  </Text>
                ) : null}
                {reportName ? <Text kind="label">{`Evidence: ${reportName}`}</Text> : null}
              </TrailEntry>
            ))}
          </View>
          <PaginationBar
            summary={`Showing ${list.rangeStart}-${list.rangeEnd} of ${history.length} workflow updates`}
            primaryLabel={list.hasMore ? 'View all history' : undefined}
            onPrimaryPress={list.loadMore}
            secondaryLabel={list.hasPrevious ? 'Show less' : undefined}
            onSecondaryPress={list.showLess}
          />
        </>
      )}
    </AdminSectionCard>
  );
}
