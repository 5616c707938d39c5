import { sortJobsByOrder, sortTasksBySchedule } from '@/services/work/planOrder';
import { type ProjectSummary, summarizeProject } from '@/services/work/projectSummary';
import type { Row } from '@/session/storedRecords';
import { groupBy } from '@/values/groupBy';
import { normalizeText } from '@/values/text';

/** Its work phases and activities in the order of their plan. */
export type ClientProjectSummary = ProjectSummary;

/** The most pressing first. An activity with another status waits for nobody in the field. */
const PRESSING = [['overdue'], ['in_progress'], ['scheduled']] as const;

export function buildClientProjectSummaries(work: {
  projects: readonly Row<'projects'>[];
  jobsByProject: ReadonlyMap<string, readonly Row<'projects/jobs'>[]>;
  tasks: readonly Row<'project_schedules'>[];
}): ClientProjectSummary[] {
  const tasksByProject = groupBy(work.tasks, (task) => normalizeText(task.projectId));
  return work.projects.map((project) =>
    summarizeProject(
      {
        project,
        jobs: sortJobsByOrder(work.jobsByProject.get(project.id) ?? []),
        tasks: sortTasksBySchedule(tasksByProject.get(project.id) ?? []),
      },
      PRESSING,
    ),
  );
}
