import { listActivities } from '@/screens/client/shared/work-lists/workLists';
import { sortTasksBySchedule } from '@/services/work/planOrder';
import { addDays } from '@/values/calendarDays';
import { toLocalDay } from '@/values/storedTimes';

const day = (days: number) => addDays(new Date(), days);

test('each activity stands in the list of its status and day', () => {
  const tasks = sortTasksBySchedule([
    { id: 'today', scheduledDate: day(0) },
    { id: 'pinned', scheduledDate: day(0), manualStatusOverride: 'scheduled' },
    { id: 'assigned', scheduledDate: day(5), executionStatus: 'assigned' },
    { id: 'late', scheduledFor: day(-1) },
    { id: 'undated' },
    { id: 'soon', scheduledDate: day(2) },
    { id: 'in review', scheduledDate: day(-3), executionStatus: 'submitted_for_review' },
    { id: 'done late', scheduledDate: day(-9), completedAt: day(-1) },
    { id: 'done some time', scheduledDate: day(-4), status: 'completed' },
  ]);
  const lists = Object.entries(listActivities({ projects: [], tasks, today: toLocalDay(new Date()) }));
  expect(Object.fromEntries(lists.map(([name, rows]) => [name, rows.map(({ task }) => task.id)]))).toEqual({
    needsAttention: ['late', 'today', 'assigned'],
    today: ['pinned'],
    comingUp: ['soon', 'undated'],
    scheduled: ['pinned', 'soon', 'undated'],
    completed: ['done late', 'done some time'],
  });
});
