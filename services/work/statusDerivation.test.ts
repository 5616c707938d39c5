import type { ScheduleTaskLike } from '@/services/work/activities/activityRecord';
import {
  countCompletedTasks,
  deriveJobState,
  deriveOperationalJobStatus,
  deriveOperationalProjectStatus,
  deriveOperationalTaskStatus,
  derivePhaseStates,
  deriveWorkStatuses,
  getNextOpenTask,
  normalizeStatusValue,
} from '@/services/work/statusDerivation';

const now = new Date(2026, 2, 5, 12);
const day = (days: number) => new Date(2026, 2, 5 + days, 9);
const done = { completionApprovalStatus: 'approved' };

function stateOf(task: ScheduleTaskLike, jobTasks: ScheduleTaskLike[]) {
  return derivePhaseStates(jobTasks, now).find((entry) => entry.task === task)?.state;
}

test.each(['In Progress', ' in-progress', 'IN - PROGRESS', 'in_progress'])('%j is one status', (status) => {
  expect(normalizeStatusValue(status)).toBe('in_progress');
});

test.each<[what: string, task: ScheduleTaskLike, stateBehindAnother: string, statusAlone: string]>([
  ['planned for next week', { scheduledDate: day(7) }, 'pending', 'scheduled'],
  ['planned for today', { scheduledDate: day(0) }, 'pending', 'in_progress'],
  ['of yesterday', { scheduledFor: day(-1) }, 'overdue', 'overdue'],
  ['without a day', {}, 'pending', 'scheduled'],
  [
    'assigned for next week',
    { executionStatus: 'assigned', scheduledDate: day(7) },
    'pending',
    'in_progress',
  ],
  ['started, without a day', { executionStatus: 'In Progress' }, 'current', 'in_progress'],
  ['approved', { ...done, scheduledDate: day(-9), status: 'scheduled' }, 'completed', 'completed'],
  ['stored as done before there were reviews', { status: ' Done ' }, 'completed', 'completed'],
  ['with nothing but a time of completion', { completedAt: day(-1) }, 'completed', 'completed'],
  [
    'approved, then opened for correction',
    { ...done, correctionStatus: 'open' },
    'current',
    'correction_open',
  ],
  ['corrected in the older field', { ...done, changeOrderStatus: 'Open' }, 'current', 'correction_open'],
  [
    'whose newer correction field says submitted',
    { correctionStatus: 'submitted_for_review', changeOrderStatus: 'open' },
    'current',
    'in_review',
  ],
  [
    'in review past its day',
    { completionApprovalStatus: 'pending', scheduledDate: day(-2) },
    'current',
    'in_review',
  ],
  ['sent back', { executionStatus: 'revision_requested', status: 'completed' }, 'current', 'correction_open'],
  [
    'fixed as current for next week',
    { manualStatusOverride: true, status: 'In Progress', scheduledDate: day(7) },
    'current',
    'in_progress',
  ],
  [
    'fixed as current past its day',
    { manualStatusOverride: 'current', scheduledDate: day(-1) },
    'current',
    'overdue',
  ],
  [
    'fixed by an older word',
    { manualStatusOverride: 'Delayed', scheduledDate: day(7) },
    'overdue',
    'overdue',
  ],
  ['whose override is off', { manualStatusOverride: 'false', status: 'overdue' }, 'pending', 'scheduled'],
])('an activity %s', (_what, task, state, status) => {
  expect(stateOf(task, [{ id: 'earlier', scheduledDate: day(-30) }, task])).toBe(state);
  expect(deriveOperationalTaskStatus(task, { now })).toBe(status);
});

test('in its work phase an activity waits for the earlier ones', () => {
  const late = { id: 'late', scheduledDate: day(-1) };
  const today = { id: 'today', scheduledDate: day(0) };
  const jobTasks = [today, { id: 'done', scheduledDate: day(-2), ...done }, late];
  const both = (task: ScheduleTaskLike) => [
    stateOf(task, jobTasks),
    deriveOperationalTaskStatus(task, { now, jobTasks }),
  ];
  expect(both(late)).toEqual(['current', 'overdue']);
  expect(both(today)).toEqual(['pending', 'scheduled']);
  expect(stateOf(today, [today])).toBe('current');
  const started = { id: 'started', scheduledDate: day(0), executionStatus: 'in_progress' };
  expect([late, started].map((task) => stateOf(task, [...jobTasks, started]))).toEqual([
    'overdue',
    'current',
  ]);
  expect(countCompletedTasks(jobTasks, now)).toBe(1);
});

test('the activity to go on with', () => {
  const tasks = [
    { id: 'a', jobId: 'j', scheduledDate: day(1), ...done },
    { id: 'b', jobId: 'j', scheduledDate: day(2) },
    { id: 'c', jobId: 'j', scheduledDate: day(3) },
  ];
  expect(getNextOpenTask(tasks, ' b ', now)?.id).toBe('c');
  expect(getNextOpenTask(tasks, 'c', now)?.id).toBe('b');
  expect(getNextOpenTask(tasks, '', now)?.id).toBe('b');
  expect(getNextOpenTask([tasks[0]!], '', now)).toBeNull();
});

const finished = { id: 'finished', jobId: 'j', ...done };
const planned = { id: 'planned', jobId: 'j', scheduledDate: day(7) };
const overdue = { id: 'overdue', jobId: 'j', scheduledDate: day(-7) };
const inReview = { id: 'review', jobId: 'j', completionApprovalStatus: 'pending' };

test.each<[status: string, state: string, tasks: ScheduleTaskLike[]]>([
  ['pending', 'pending', []],
  ['pending', 'pending', [planned]],
  ['in_progress', 'current', [finished, planned]],
  ['overdue', 'overdue', [finished, { ...overdue, manualStatusOverride: 'overdue' }]],
  ['in_review', 'current', [inReview, planned]],
  ['in_review', 'current', [inReview, overdue]],
  ['correction_open', 'current', [inReview, { ...planned, correctionStatus: 'open' }]],
  ['completed', 'completed', [finished]],
])('a work phase is %s (%s on timelines)', (status, state, tasks) => {
  expect(deriveOperationalJobStatus(tasks, now)).toBe(status);
  expect(deriveJobState({ id: ' j ' }, [...tasks, { jobId: 'k', scheduledDate: day(-1) }], now)).toBe(state);
});

const job = { id: 'j', projectId: 'p' };

test.each<[what: string, status: string, project: object, jobs: object[], tasks: ScheduleTaskLike[]]>([
  ['without work phases', 'active', {}, [], [finished]],
  ['stored as completed without activities', 'in_progress', { projectStatus: 'Completed' }, [job], []],
  ['with planned work', 'active', {}, [job], [planned]],
  ['with some work done', 'in_progress', {}, [job], [finished, planned]],
  ['with all done but the report', 'awaiting_completion_report', {}, [job], [finished]],
  [
    'with all done and reported',
    'completed',
    { finalReportUrl: 'https://files.test/r.pdf' },
    [job],
    [finished],
  ],
  ['with an empty work phase', 'in_progress', {}, [job, { id: 'k', status: 'pending' }], [finished]],
  [
    'whose empty work phase is in review',
    'in_review',
    {},
    [job, { id: 'k', status: 'in review' }],
    [overdue],
  ],
  ['with late work outside any work phase', 'overdue', {}, [job], [planned, { ...overdue, jobId: 'gone' }]],
  [
    'whose work phase is late beside a lost review',
    'overdue',
    {},
    [job],
    [overdue, { ...inReview, jobId: 'gone' }],
  ],
])('a project %s is %s', (_what, status, project, jobs, tasks) => {
  expect(deriveOperationalProjectStatus({ project, jobs, tasks }, now)).toBe(status);
});

test('lists get the same statuses as single records, each project from its own work', () => {
  const tasks = [finished, planned, overdue, inReview].map((task, index) => ({
    ...task,
    projectId: `p${index % 2}`,
  }));
  const jobs = [
    { id: 'j', projectId: 'p0' },
    { id: 'empty', projectId: 'p1', status: 'in_review' },
  ];
  const projects = [{ id: 'p0' }, { id: 'p1' }, { id: 'p2' }];
  const statuses = deriveWorkStatuses({ projects, jobs, tasks }, now);
  expect(Object.fromEntries(statuses.tasks)).toEqual({
    finished: 'completed',
    planned: 'scheduled',
    overdue: 'overdue',
    review: 'in_review',
  });
  // An empty work phase is pending, whatever was stored when it still had activities.
  expect(Object.fromEntries(statuses.jobs)).toEqual({ j: 'overdue', empty: 'pending' });
  expect(Object.fromEntries(statuses.projects)).toEqual({ p0: 'overdue', p1: 'in_review', p2: 'active' });
});
