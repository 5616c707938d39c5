import { query, where } from 'firebase/firestore';
import { recordsIn } from '@/records/places';

// Queries that the pages of projects and work phases listen to. They cover all records that these pages show, because a listener
// for only the latest record would miss the deletion of an older one.

/**
 * Uses `in` instead of `==`, so that the query differs from the services' queries. Otherwise, the services' reads would return the
 * listener's last snapshot, which may be stale.
 */
export function activitiesQuery(parent: 'projectId' | 'jobId', id: string) {
  return query(recordsIn('project_schedules'), where(parent, 'in', [id]));
}

export function projectConcernsQuery(projectId: string) {
  return query(recordsIn('client_concerns'), where('projectId', '==', projectId));
}

/** Handles a failed read of concerns: logs the error and returns an empty list, because the page also works without concerns. */
export function handleConcernsFailure(error: unknown): never[] {
  console.warn('Project concern context read skipped:', error);
  return [];
}
