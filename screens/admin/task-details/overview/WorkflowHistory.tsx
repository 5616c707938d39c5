import { WorkflowTrail } from '@/screens/shared/activities/WorkflowTrail';
import { getTaskExecutionHistory, type ScheduleTask } from '@/services/work/activities/activityRecord';
import { AdminSectionCard } from '@/ui/admin/AdminSectionCard';
import { Text } from '@/ui/Text';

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

function nameActor(role: string): string {
  if (role === 'admin') return 'Admin action';
  return role === 'staff' ? 'Staff action' : 'System action';
}

export function WorkflowHistory({ task }: { task: ScheduleTask }) {
  const history = getTaskExecutionHistory(task);
  return (
    <AdminSectionCard
      title="Workflow History"
      subtitle="Professional trail for assignment, submission, revision, approval, resubmission, override, and correction activity."
    >
      <WorkflowTrail
        history={history}
        titles={TITLES}
        nameActor={nameActor}
        empty="No structured workflow history has been recorded yet."
        resetKey={task.id}
        renderReport={(name) => <Text kind="label">{`Evidence: ${name}`}</Text>}
      />
    </AdminSectionCard>
  );
}
