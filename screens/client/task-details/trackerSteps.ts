import type { TrackStepItem } from '@/screens/client/shared/delivery/DeliveryTrackStep';
import type { StatusLook } from '@/screens/client/shared/delivery/statusLooks';
import type { TaskDisplayState } from '@/services/work/statusDerivation';
import type { Row } from '@/session/storedRecords';
import { sortNewestFirst } from '@/values/listOrder';
import { readFields } from '@/values/recordShape';
import { toDate } from '@/values/storedTimes';
import { firstText, normalizeText, normalizeWord } from '@/values/text';

/** The fields that say who is assigned, on today's and on older records. */
const ASSIGNEES = [
  'assignedStaffName',
  'assignedToName',
  'assignedStaffDisplayName',
  'assignedTeamName',
  'teamName',
  'assignedStaffId',
  'assignedTeamId',
  'teamLeadId',
] as const;
const SUBMISSIONS = ['staff_submission', 'staff_resubmission', 'staff_correction_submission'];
const AWAITING_APPROVAL = [
  'awaiting_admin_approval',
  'pending_approval',
  'pending_review',
  'awaiting_review',
];

const LOOKS = {
  done: { tone: 'success', icon: 'check-circle' },
  current: { tone: 'brand', icon: 'disc' },
  late: { tone: 'warning', icon: 'alert-triangle' },
  ahead: { tone: 'default', icon: 'message-square' },
} satisfies Record<string, StatusLook>;

/** The four steps from assignment to approval. Until something has happened, none of them is current. */
export function buildActivityTrackerSteps(
  task: Row<'project_schedules'>,
  state: TaskDisplayState,
): TrackStepItem[] {
  const { current, isReported, isApproved, submittedOn, approvedOn } = readProgress(task, state);
  const isLate = current === 1 && state === 'overdue';
  const steps = [
    {
      label: 'Assigned for Execution',
      title: 'Task assigned for execution',
      subtitle: 'A team member has been assigned to carry out this task.',
    },
    {
      label: 'Work in Progress',
      title: isLate ? 'This task is behind schedule' : 'Work is actively underway',
      subtitle: isLate
        ? 'The scheduled date has passed without completion.'
        : 'The assigned team is currently working on this task.',
    },
    {
      label: 'Reported for Review',
      title:
        isReported && !isApproved
          ? 'Staff has reported this task for review'
          : 'Completion was submitted for review',
      subtitle: submittedOn
        ? `Submitted on ${submittedOn}`
        : 'Completion has been submitted and is awaiting admin approval.',
    },
    {
      label: 'Approved by Admin',
      title: 'Admin has approved this task',
      // The time of the review is also stored when work is sent back, so only approved work shows it.
      subtitle:
        isApproved && approvedOn
          ? `Approved on ${approvedOn}`
          : 'Activity completion has been reviewed and approved.',
    },
  ];

  function lookOf(index: number): StatusLook {
    if (index > current) return LOOKS.ahead;
    if (index < current || isApproved) return LOOKS.done;
    return isLate ? LOOKS.late : LOOKS.current;
  }
  return steps.map((step, index) => ({ ...step, ...lookOf(index), isCurrent: index === current }));
}

function readProgress(task: Row<'project_schedules'>, state: TaskDisplayState) {
  const execution = normalizeWord(task.executionStatus);
  const approval = firstText(
    task.approvalStatus,
    task.completionStatus,
    task.completionApprovalStatus,
  ).toLowerCase();
  const history = Array.isArray(task.executionHistory) ? task.executionHistory.map(readFields) : [];
  const submissions = history.filter(({ type }) => SUBMISSIONS.includes(normalizeText(type)));
  const [submission] = sortNewestFirst(submissions, ({ createdAt }) => createdAt);
  const firstApproval = history.find(({ type }) => type === 'admin_approval');

  const isAssigned = ASSIGNEES.some((field) => normalizeText(task[field]));
  const isSentBack = execution === 'revision_requested' || execution === 'correction_requested';
  const isApproved = !isSentBack && (approval === 'approved' || execution === 'approved_completed');
  const isReported =
    !isSentBack &&
    (Boolean(submission ?? task.staffCompletionSubmittedAt) ||
      task.awaitingApproval === true ||
      execution === 'submitted_for_review' ||
      AWAITING_APPROVAL.includes(approval));
  const isWorking =
    isSentBack || ['in_progress', 'assigned'].includes(execution) || ['current', 'overdue'].includes(state);
  return {
    current: [isAssigned, isAssigned && isWorking, isReported, isApproved].lastIndexOf(true),
    isReported,
    isApproved,
    submittedOn: formatDateTime(submission?.createdAt ?? task.staffCompletionSubmittedAt),
    approvedOn: formatDateTime(firstApproval?.createdAt ?? task.adminCompletionReviewedAt),
  };
}

/** "05 Mar 2026, 02:30 pm". Empty for a text or a number: only a real timestamp is exact to the minute. */
function formatDateTime(value: unknown): string {
  const time = typeof value === 'object' ? toDate(value) : null;
  const day = { day: '2-digit', month: 'short', year: 'numeric' } as const;
  return time?.toLocaleString('en-GB', { ...day, hour: '2-digit', minute: '2-digit', hour12: true }) ?? '';
}
