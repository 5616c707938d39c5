import type { Row } from '@/records/storedRecords';
import { buildClientFacingProjectTasks } from '@/screens/client/projects/workspace/clientPhases';
import {
  buildProjectDeliverables,
  formatDeliverableTitle,
  formatDeliverableType,
} from '@/screens/client/projects/workspace/projectDeliverables';
import { buildClientProjectSummaries } from '@/screens/client/shared/experience/projectSummaries';
import { inDays } from '@/tests/days';

const done = { status: 'completed' };

function summarize(project: object, jobs: Row<'projects/jobs'>[], tasks: Row<'project_schedules'>[]) {
  const inProject = <Stored extends object>(row: Stored) => ({ ...row, projectId: 'p' });
  return buildClientProjectSummaries({
    projects: [{ id: 'p', ...project }],
    jobsByProject: new Map([['p', jobs.map(inProject)]]),
    tasks: tasks.map(inProject),
  })[0];
}

const tasks: Row<'project_schedules'>[] = [
  { id: 'next', jobId: 'a', scheduledDate: inDays(2) },
  { id: 'first', jobId: 'a', scheduledDate: inDays(-2), ...done },
  { id: 'finished', jobId: 'c', scheduledDate: inDays(-1), ...done },
  { id: 'lost', jobId: 'gone', scheduledDate: inDays(5) },
];

test('each work phase has its own activities', () => {
  const jobs = ['a', 'b', 'c'].map((id, sortOrder) => ({ id, sortOrder, title: id === 'c' ? '' : id }));
  expect(buildClientFacingProjectTasks(summarize({}, jobs, tasks))).toMatchObject([
    { title: 'a', status: 'in_progress', progressPercent: 50, nextActivity: { id: 'next' } },
    { title: 'b', status: 'pending', progressPercent: 0, nextActivity: null },
    { title: 'Project task 3', status: 'completed', progressPercent: 100, nextActivity: null },
  ]);
});

test('without work phases one plan holds all activities, if there are any', () => {
  expect(buildClientFacingProjectTasks(summarize({}, [], tasks))).toMatchObject([
    { source: 'fallback', title: 'Project Work Plan', progressPercent: 50, nextActivity: { id: 'next' } },
  ]);
  expect(buildClientFacingProjectTasks(summarize({}, [], []))).toEqual([]);
});

describe('files', () => {
  const final = { completionDocumentUrl: 'f', completionDocumentName: 'Final.pdf', completedAt: inDays(-1) };

  function listFiles(
    project: object,
    activities: Row<'project_schedules'>[],
    documents: Row<'client_documents'>[],
  ) {
    const documentsByProject = new Map([['p', documents]]);
    return buildProjectDeliverables(summarize(project, [], activities), { documentsByProject });
  }

  test('each released one is listed once, the newest first', () => {
    const activities = [
      { id: 't', title: 'Survey', approvedTaskReportUrl: 'r', completedAt: inDays(-3) },
      {
        id: 'older',
        title: 'Old',
        deliverables: [{ id: 'listed', name: 'Map', createdAt: inDays(-4) }, null],
      },
      { id: 'kept back', approvedTaskReportUrl: 'k', approvedTaskReportVisibility: 'internal_only' },
      { id: 'handed in', staffCompletionReportUrl: 'e' },
    ];
    const documents = [
      { id: 'twin', category: 'report', downloadURL: 'f', createdAt: inDays(0) },
      { id: 'listed', category: 'report', downloadURL: 'm' },
      { id: 'bill', category: 'Invoice', downloadURL: 'b' },
      { id: 'approved', title: 'Results', type: 'Approved_Report', createdAt: inDays(-2) },
    ];
    expect(listFiles(final, activities, documents).map(({ title, taskTitle }) => [title, taskTitle])).toEqual(
      [
        ['Final.pdf', ''],
        ['Results', ''],
        ['Survey report', 'Survey'],
        ['Map', 'Old'],
        ['Activity file', 'Old'],
      ],
    );
  });

  test('an internal final file is not, though its name has reached the device', () => {
    expect(listFiles({ ...final, completionDocumentVisibility: 'internal_only' }, [], [])).toEqual([]);
  });

  test('are named in the words of the client', () => {
    expect(
      ['Final JOB REPORT', 'Job reports', 'Task report', 'Sampling Project Task Report'].map(
        formatDeliverableTitle,
      ),
    ).toEqual([
      'Final Work Phase Report',
      'Job reports',
      'Activity Report',
      // As the other pages call it.
      'Sampling Project Task Report',
    ]);
    expect(['e-waste  report', 'approved_PDF', '_'].map(formatDeliverableType)).toEqual([
      'E-Waste Report',
      'Approved PDF',
      'Deliverable',
    ]);
  });
});
