import type { Row } from '@/records/storedRecords';
import { buildHeroSlides } from '@/screens/client/home/hero/heroSlides';
import { buildClientHomeDashboard, type HomeRecords } from '@/screens/client/home/homeData';
import { formatClientDate } from '@/screens/client/shared/work/workLabels';
import { inDays } from '@/tests/days';

const full = { role: 'client', clientAccessTier: 'full_access' };
const restricted = { ...full, clientAccessTier: 'restricted_access' };
const build = (records: Partial<HomeRecords>, viewer = full) =>
  buildClientHomeDashboard({ schedule: [], notices: [], documents: [], projects: [], ...records }, viewer);
const activity = (id: string, days: number, more: object = {}): Row<'project_schedules'> => ({
  id,
  title: id,
  projectId: 'p',
  scheduledDate: inDays(days),
  ...more,
});

test.each<[what: string, projects: Row<'projects'>[], shown: object, active: number]>([
  [
    'the late project that is due first',
    [
      { id: 'running', status: 'in_progress', targetCompletionDate: inDays(1) },
      { id: 'undated', status: 'overdue' },
      { id: 'due', projectStatus: ' Overdue ', status: 'active', targetCompletionDate: inDays(9) },
    ],
    { id: 'due', statusText: 'Overdue', progress: 40, scheduledDate: formatClientDate(inDays(9)) },
    3,
  ],
  [
    'an open one in a state without words of its own',
    [
      { id: 'done', status: 'completed' },
      { id: 'held', status: 'on_hold' },
      { id: 'waiting', status: 'awaiting_completion_report' },
    ],
    { id: 'waiting', statusText: 'Active', progress: 50, scheduledDate: 'No deadline set' },
    2,
  ],
  [
    'a finished one when none is open',
    [
      { id: 'gone', status: 'cancelled' },
      { id: 'done', status: 'completed' },
    ],
    { id: 'done', title: 'Untitled Project', progress: 100, scheduledTime: '10:00 AM' },
    0,
  ],
])('highlighted is %s', (_, projects, shown, active) => {
  expect(build({ projects })).toMatchObject({ highlightedProject: shown, stats: { activeProjects: active } });
});

test('the next activities follow the project on the slides, without those that are handed in', () => {
  const dashboard = build({
    projects: [{ id: 'p', requestType: 'Recycling' }],
    schedule: [
      ...[3, 2, 1].map((days) => activity(`in ${days}`, days, { jobTitle: 'Survey' })),
      activity('today', 0, { projectId: 'gone' }),
      activity('in review', -2, { executionStatus: 'submitted_for_review', scheduledTime: '8:00 AM' }),
      activity('done', -9, { status: 'completed' }),
      activity('being corrected', -9, { status: 'completed', correctionStatus: 'open' }),
      { id: 'whole project', projectId: 'p', scheduleType: 'project' },
    ],
  });
  expect(dashboard.stats).toMatchObject({ scheduledItems: 3, completedItems: 1 });
  expect(dashboard.highlightedProject?.scheduledTime).toBe('12:00 PM');
  expect(
    dashboard.serviceSummary.map(({ title, subtitle, progress }) => [title, subtitle, progress]),
  ).toEqual([
    ['Waste Management', '6 activities', 17],
    ['Other services', '1 activity', 0],
  ]);
  expect(dashboard.upcomingActivities).toHaveLength(4);
  expect(buildHeroSlides(dashboard.highlightedProject, dashboard.upcomingActivities)).toMatchObject([
    { eyebrow: 'Project Dashboard' },
    { eyebrow: 'Next Up', statusText: 'Correction open', progress: 40, category: 'Waste Management' },
    { eyebrow: 'Coming Soon', statusText: 'In progress', progress: 85 },
    { eyebrow: 'Coming Soon', statusText: 'Scheduled', progress: 55, category: 'Survey - Waste Management' },
  ]);
});

describe('notices', () => {
  test('a new one is not hidden by an older one with the same text', () => {
    const answer = { type: 'client_message', title: 'Tavrel has answered' };
    const notices = [
      { id: 'a', ...answer, read: true, createdAt: inDays(-2) },
      { id: 'b', ...answer, createdAt: inDays(-1) },
      { id: 'c', title: 'Seen elsewhere', isRead: true },
    ];
    expect(build({ notices })).toMatchObject({
      stats: { notificationsCount: 1 },
      notificationsPreview: [{ id: 'b', metaLabel: 'Update - New' }, { id: 'c' }],
    });
  });

  test.each([
    [full, 'NGN 900', 'Review Quote', '/(client)/quotation-review/[id]'],
    [
      restricted,
      'A quotation update is available. Open the service details for the latest status.',
      'Open Service Details',
      '/(client)/request-details/[id]',
    ],
  ])('a quotation for %j', (viewer, message, actionLabel, pathname) => {
    const notices = [{ id: 'n', type: 'quotation_sent', requestId: 'r', message: 'NGN 900' }];
    expect(build({ notices }, viewer).notificationsPreview).toMatchObject([
      { message, actionLabel, metaLabel: 'Quote - New', type: 'warning', route: { pathname } },
    ]);
  });

  test.each<[notice: object, kind: string, actionLabel: string, tone: string]>([
    [{ type: 'concern_update', concernId: 'c' }, 'Issue', 'View Issue', 'warning'],
    [{ type: 'task_completed', taskId: 't' }, 'Activity', 'Open Activity', 'success'],
    [{ type: 'job_status', projectId: 'p' }, 'Work Phase', 'Open Project', 'info'],
    [{ type: 'broadcast', relatedBroadcastId: 'b' }, 'Company Update', 'Open Inbox', 'info'],
    [
      { type: 'broadcast', relatedBroadcastId: 'b', documentUrl: 'https://x/a.pdf' },
      'File',
      'Open File',
      'info',
    ],
    [{ type: 'project', outputId: 'o' }, 'Project', 'Open Project', 'info'],
    [{ type: 'output_released', outputId: 'o' }, 'Update', 'Open Update', 'info'],
    [{}, 'Update', 'Open Inbox', 'info'],
  ])('%j is about %s', (notice, metaLabel, actionLabel, type) => {
    const { notificationsPreview } = build({ notices: [{ id: 'n', read: true, ...notice }] });
    expect(notificationsPreview).toMatchObject([{ metaLabel, actionLabel, type }]);
  });
});

test('each released file is pointed out once, the newest first, and no other', () => {
  const evidence = { staffCompletionReportUrl: 'e', staffCompletionEvidenceVisibility: 'client_visible' };
  const { outputHighlights } = build({
    documents: [
      { id: 'final', projectId: 'p', outputLevel: 'project', downloadURL: 'f', createdAt: inDays(-3) },
      { id: 'by purpose', documentPurpose: 'job_report_output', url: 'j', uploadedAt: inDays(-1) },
      { id: 'general', outputLevel: 'general', url: 'g' },
      { id: 'internal', outputLevel: 'job', visibility: 'internal_only', url: 'i' },
      { id: 'no file', outputLevel: 'job' },
    ],
    schedule: [
      { id: 'approved', ...evidence, completionApprovalStatus: 'approved', updatedAt: inDays(-2) },
      { id: 'handed in', ...evidence, completionApprovalStatus: 'pending' },
      {
        id: 'report without a file',
        ...evidence,
        completionApprovalStatus: 'approved',
        approvedTaskReportVisibility: 'client_visible',
      },
    ],
    projects: [
      { id: 'p', completionDocumentUrl: 'f', updatedAt: inDays(0) },
      { id: 'older', completionDocumentUrl: 'o' },
      { id: 'kept back', completionDocumentUrl: 'k', completionDocumentVisibility: 'internal_only' },
    ],
  });
  expect(outputHighlights.map(({ id, dismissKey, levelLabel }) => [id, dismissKey, levelLabel])).toEqual([
    ['document-output-by purpose', 'document-output:by purpose', 'Project Deliverable'],
    ['task-output-approved', 'task-output:approved:e', 'Activity Deliverable'],
    ['document-output-final', 'document-output:final', 'Project Deliverable'],
    ['project-output-older', 'project-final-output:older:o', 'Project File'],
  ]);
});
