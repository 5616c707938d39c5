import { query, where } from 'firebase/firestore';
import { recordsIn, recordsNamed } from '@/records/places';
import { readRecordsWithPaths } from '@/records/reads';
import type { Row } from '@/records/storedRecords';
import { readScheduleTasks } from '@/services/work/activities/activityReads';
import type { ScheduleTask } from '@/services/work/activities/activityRecord';

/** A query for the work phases of all projects. */
export function allWorkPhasesQuery() {
  return recordsNamed('jobs');
}

/**
 * Reads all work phases as stored, with a single query. `projectId` comes from the path of the work phase, even if the stored field
 * differs.
 */
export async function readAllWorkPhases(): Promise<(Row<'projects/jobs'> & { projectId: string })[]> {
  const phases = await readRecordsWithPaths(allWorkPhasesQuery());
  return phases.flatMap(({ path, parentId, row }) =>
    parentId && path.startsWith(`projects/${parentId}/`) ? { ...row, projectId: parentId } : [],
  );
}

export async function readJobTasks(phase: { projectId: string; jobId: string }): Promise<ScheduleTask[]> {
  const { projectId, jobId } = phase;
  const tasks = await readScheduleTasks(query(recordsIn('project_schedules'), where('jobId', '==', jobId)));
  return tasks.filter((task) => task.projectId === projectId);
}
