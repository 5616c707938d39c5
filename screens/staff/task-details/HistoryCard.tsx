import { StyleSheet, View } from 'react-native';
import { openWebUrl } from '@/records/files/openWebUrl';
import { WorkflowTrail } from '@/screens/shared/activities/WorkflowTrail';
import type { ExecutionHistoryEntry } from '@/services/work/activities/activityRecord';
import { FileLink } from '@/ui/files/FileLink';
import { Section } from '@/ui/sections/Section';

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

export function HistoryCard({ history }: { history: readonly ExecutionHistoryEntry[] }) {
  return (
    <Section
      title="Workflow History"
      subtitle="Structured trail for assignment, start, submission, revision, approval, and correction activity."
    >
      <WorkflowTrail
        history={history}
        titles={STEP_LABELS}
        nameActor={(role) => role || 'system'}
        empty="No structured history has been recorded yet."
        renderReport={(name, url) => (
          <View style={styles.report}>
            <FileLink name={name} note="Report/evidence" onPress={() => openReport(url)} />
          </View>
        )}
      />
    </Section>
  );
}

function openReport(url: string | null) {
  if (url) openWebUrl(url).catch((error: unknown) => console.warn('Open staff report error:', error));
}

const styles = StyleSheet.create({
  report: { marginTop: 6 },
});
