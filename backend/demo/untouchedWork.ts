import type { DemoSubject } from '@/backend/demo/subject';

/** In practice nothing stores "overdue" when an activity's day passes. This late activity is stored accordingly. */
export const untouchedWork: DemoSubject = () => ({
  'project_schedules/demo-phase-tank-4-soil-2-2': { status: 'scheduled' },
});
