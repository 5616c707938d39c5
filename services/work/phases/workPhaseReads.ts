import { type Query } from 'firebase/firestore';
import { recordsNamed } from '@/session/places';
import { readRecordsWithPaths, type Row } from '@/session/reads';

/** The work phases of all projects, to read or to follow. */
export function allWorkPhases(): Query {
  return recordsNamed('jobs');
}

/** As they are stored, in one read. `projectId` is that of the project under which each lies, whatever it says itself. */
export async function readAllWorkPhases(): Promise<(Row & { projectId: string })[]> {
  const phases = await readRecordsWithPaths(allWorkPhases());
  return phases.flatMap(({ path, parentId, row }) =>
    parentId && path.startsWith(`projects/${parentId}/`) ? { ...row, projectId: parentId } : [],
  );
}
