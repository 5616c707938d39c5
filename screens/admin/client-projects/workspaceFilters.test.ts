import { toProjectWorkspace } from '@/screens/admin/client-projects/clientProjectsData';
import {
  selectPhases,
  findWorkspaceFilter,
  type PhaseChoice,
} from '@/screens/admin/client-projects/workspaceFilters';
import { addDays } from '@/values/calendarDays';

const task = (id: string, jobId: string, days: number, executionStatus = 'scheduled') => ({
  id,
  projectId: 'p',
  jobId,
  executionStatus,
  scheduledDate: addDays(new Date(), days),
});

const { projects, metrics } = toProjectWorkspace({
  projects: [{ id: 'p' }],
  jobs: [
    ...['done', 'late', 'review', 'also late', 'new'].map((id, index) => ({
      id,
      projectId: 'p',
      sortOrder: index + 1,
    })),
    { id: 'without a sort order', projectId: 'p' },
  ],
  tasks: [
    task('a', 'done', -9, 'approved_completed'),
    task('b', 'late', -2),
    task('c', 'review', -3, 'submitted_for_review'),
    task('d', 'also late', -4),
    task('without a phase', '', -5),
  ],
});

test("an activity without a work phase isn't counted", () => {
  expect(metrics).toMatchObject({ totalTasks: 4, overdueTasks: 2, currentTasks: 1 });
});

test.each<[string, PhaseChoice | null, number[], string]>([
  ['completed_projects', null, [1, 2, 3, 4, 5], 'also late'],
  ['all', { id: 'new' }, [1, 2, 3, 4, 5], 'new'],
  ['overdue_tasks', null, [2, 4], 'late'],
  ['overdue_tasks', { id: 'also late' }, [2, 4], 'also late'],
  ['overdue_tasks', { id: 'done' }, [2, 4], 'late'],
  ['overdue_tasks', { id: 'new', isNew: true }, [2, 4, 5], 'new'],
  ['current_tasks', null, [3], 'review'],
])(
  'the filter "%s" with the choice %j lists phases %j and selects "%s"',
  (key, choice, positions, shownId) => {
    const { listed, shown } = selectPhases(projects[0]!, findWorkspaceFilter(key), choice);
    expect(listed.map(({ position }) => position)).toEqual(positions);
    expect(shown?.job.id).toBe(shownId);
  },
);
