import { normalizeScheduleTask } from '@/services/work/activities/activityRecord';
import { normalizeJob } from '@/services/work/phases/workPhaseRecord';

const DAY = 86_400_000;
const EXECUTION = ['scheduled', 'assigned', 'in_progress', 'submitted_for_review', 'approved_completed'];

/** What `npm run bench` derives the statuses of: projects of two work phases with ten activities each. */
export function createWork(projectCount: number) {
  const projects = Array.from({ length: projectCount }, (_, index) => ({ id: `project-${index}` }));
  const jobs = projects.flatMap((project) =>
    [1, 2].map((place) => normalizeJob({ id: `${project.id}-${place}`, projectId: project.id })),
  );
  const tasks = jobs.flatMap((job, place) =>
    Array.from({ length: 10 }, (_, index) =>
      normalizeScheduleTask({
        id: `${job.id}-${index}`,
        projectId: job.projectId,
        jobId: job.id,
        title: `Activity ${index}`,
        scheduledDate: new Date(Date.now() + (((place + index * 3) % 30) - 10) * DAY),
        executionStatus: EXECUTION[(place + index) % EXECUTION.length],
      }),
    ),
  );
  return { projects, jobs, tasks };
}
