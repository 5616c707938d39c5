import { buildActivityTrackerSteps } from '@/screens/client/task-details/trackerSteps';
import type { TaskDisplayState } from '@/services/work/statusDerivation';

const steps = (task: object, state: TaskDisplayState = 'pending') =>
  buildActivityTrackerSteps({ id: 't', ...task }, state);
const entry = (type: string, day: number) => ({ type, createdAt: new Date(2026, 2, day, 14, 30) });
const assigned = { assignedToName: 'Ngozi' };
const submitted = { executionHistory: [entry('staff_submission', 5)] };
const sentBack = { executionStatus: 'revision_requested', adminCompletionReviewedAt: new Date(2026, 2, 9) };

test.each<[what: string, task: object, state: TaskDisplayState, tones: string]>([
  ['nothing set', {}, 'pending', 'default default default default'],
  ['late, but nobody is assigned', {}, 'overdue', 'default default default default'],
  ['assigned under an older name', assigned, 'pending', '[brand] default default default'],
  ['assigned and late', assigned, 'overdue', 'success [warning] default default'],
  ['handed in by nobody in particular', submitted, 'overdue', 'success success [brand] default'],
  [
    'waiting, as older records say it',
    { approvalStatus: 'Pending_Review' },
    'pending',
    'success success [brand] default',
  ],
  ['sent back', { ...assigned, ...submitted, ...sentBack }, 'pending', 'success [brand] default default'],
  ['approved', { completionApprovalStatus: 'approved' }, 'completed', 'success success success [success]'],
])('%s', (_, task, state, tones) => {
  expect(
    steps(task, state)
      .map(({ tone, isCurrent }) => (isCurrent ? `[${tone}]` : tone))
      .join(' '),
  ).toBe(tones);
});

test('only a late step says that it is behind', () => {
  expect(steps(assigned, 'overdue')[1]!.title).toBe('This task is behind schedule');
  expect(steps({ ...assigned, ...submitted }, 'overdue')[1]!.title).toBe('Work is actively underway');
});

test('the dates are those of the last submission and the first approval, and work that was sent back has no approval', () => {
  const executionHistory = [
    entry('staff_submission', 1),
    entry('admin_approval', 2),
    entry('staff_resubmission', 6),
    entry('admin_approval', 7),
  ];
  const datesOf = (task: object) =>
    steps(task)
      .slice(2)
      .map(({ subtitle }) => subtitle);
  expect(datesOf({ executionHistory, executionStatus: 'approved_completed' })).toEqual([
    expect.stringMatching(/^Submitted on 06 Mar 2026, 02:30\spm$/),
    expect.stringMatching(/^Approved on 02 Mar 2026/),
  ]);
  expect(datesOf({ executionHistory, ...sentBack })[1]).toBe(
    'Activity completion has been reviewed and approved.',
  );
});
