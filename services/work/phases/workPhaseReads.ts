import { recordsNamed } from '@/session/places';
import { readRecordsWithPaths } from '@/session/reads';
import type { Row } from '@/session/storedRecords';

/** The work phases of all projects, to read or to follow. */
export function allWorkPhases() {
  return recordsNamed('jobs');
}

/** As they are stored, in one read. `projectId` is that of the project under which each lies, whatever it says itself. */
export async function readAllWorkPhases(): Promise<(Row<'projects/jobs'> & { projectId: string })[]> {
  const phases = await readRecordsWithPaths(allWorkPhases());
  return phases.flatMap(({ path, parentId, row }) =>
    parentId && path.startsWith(`projects/${parentId}/`) ? { ...row, projectId: parentId } : [],
  );
}
