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

test.each<[what: string, task: object, state: TaskDisplayState, titles: RegExp[]]>([
  ['planned', {}, 'pending', [/will be assigned/, /will be carried out/, /will be handed/, /will review/]],
  ['due', assigned, 'current', [/^Task assigned/, /is due$/, /will be handed/, /will review/]],
  [
    'started',
    { ...assigned, executionStatus: 'in_progress' },
    'current',
    [/^Task assigned/, /is actively underway/, /will be handed/, /will review/],
  ],
  ['late', assigned, 'overdue', [/^Task assigned/, /is behind schedule/, /will be handed/, /will review/]],
  [
    'handed in',
    { ...assigned, ...submitted },
    'current',
    [/^Task assigned/, /has been carried out/, /has reported/, /will review/],
  ],
])('each step of %s work tells what has happened or what will', (_, task, state, titles) => {
  expect(steps(task, state).map(({ title }) => title)).toEqual(
    titles.map((title) => expect.stringMatching(title) as string),
  );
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
  expect(datesOf({ executionHistory, ...sentBack }).join()).not.toMatch(/ on \d/);
});
