import type { Row } from '@/records/storedRecords';
import { firstText } from '@/values/text';

export type ContextIndexes = ReturnType<typeof buildContextIndexes>;

/** Returns functions that look up requests, projects, work phases and activities by id. */
export function buildContextIndexes(
  requests: Row<'project_requests'>[],
  projects: Row<'projects'>[],
  jobs: Row<'projects/jobs'>[],
  tasks: Row<'project_schedules'>[],
) {
  return {
    requestTitle: indexBy(requests, (row) =>
      firstText(row.title, row.requestTitle, row.projectType, 'Request'),
    ),
    projectTitle: indexBy(projects, (row) =>
      firstText(row.title, row.requestTitle, row.projectName, 'Project'),
    ),
    jobTitle: indexBy(jobs, (row) => firstText(row.title, row.jobTitle, row.name, 'Work Phase')),
    taskTitle: indexBy(tasks, (row) => firstText(row.title, row.taskTitle, row.name, 'Activity')),
    project: indexBy(projects, (row) => row),
    job: indexBy(jobs, (row) => row),
    task: indexBy(tasks, (row) => row),
  };
}

export function indexBy<Stored extends { id: string }, Value>(
  rows: readonly Stored[],
  valueOf: (row: Stored) => Value,
) {
  const index = new Map(rows.map((row) => [row.id, row]));
  return (id: string | null): Value | null => {
    const row = id ? index.get(id) : undefined;
    return row ? valueOf(row) : null;
  };
}
