import type { DemoSubject } from '@/backend/demo/subject';

/** In real life nothing stores "overdue" when an activity's day passes. One late activity shows that. */
export const untouchedWork: DemoSubject = () => ({
  'project_schedules/demo-phase-tank-4-soil-2-2': { status: 'scheduled' },
});
