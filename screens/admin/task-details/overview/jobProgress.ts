import type { Sibling, TaskDetails } from '@/screens/admin/task-details/taskDetailsData';
import { toPercent } from '@/values/counts';

type Step = Pick<Sibling, 'title' | 'status' | 'date'>;

/** What is in review or being corrected counts as pending. */
export function summarizeJobProgress(siblings: readonly Step[]) {
  const count = (wanted: Step['status']) => siblings.filter(({ status }) => status === wanted).length;
  const [completed, current, overdue] = [count('completed'), count('in_progress'), count('overdue')];
  const currentAt = siblings.findIndex(({ status }) => status === 'in_progress');
  return {
    completed,
    current,
    overdue,
    scheduled: siblings.length - completed - current - overdue,
    progressPercent: toPercent(completed, siblings.length),
    nextTask:
      currentAt === -1
        ? siblings.find(({ status }) => status === 'scheduled')
        : siblings.slice(currentAt + 1).find(({ status }) => status !== 'completed' && status !== 'overdue'),
  };
}

/** The next activity is the next open one of the work phase, which needn't come right after this one. */
export function buildNextStepText(
  activity: Pick<TaskDetails, 'awaitingApproval' | 'responsible' | 'status' | 'date'> & {
    siblings: readonly Step[];
  },
): string {
  const { awaitingApproval, responsible, status, date } = activity;
  const next = summarizeJobProgress(activity.siblings).nextTask;
  if (awaitingApproval) {
    const waiting = responsible ? `${responsible} submitted this task and it` : 'A staff submission';
    return `${waiting} is awaiting admin approval. Approve completion or request revision to reopen execution.`;
  }
  switch (status) {
    case 'completed':
      return next
        ? `Next: ${next.title || 'Upcoming activity'} · ${next.date}`
        : 'This activity is complete. No next activity pending in this project task.';
    case 'in_progress':
      return next
        ? `Finish current work, then move to ${next.title || 'next activity'}.`
        : 'Continue current execution. This is the last active activity in the project task.';
    case 'overdue':
      return 'This activity is overdue and needs immediate attention or rescheduling.';
    case 'correction_open':
      return `Await the corrected work of ${responsible || 'the staff'}, then review it.`;
    default:
      return `Await scheduled execution on ${date}.`;
  }
}
