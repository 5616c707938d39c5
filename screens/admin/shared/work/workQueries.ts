import { query, where } from 'firebase/firestore';
import { recordsIn } from '@/records/places';

// The pages of a project listen to all records that they show. Listening only to the latest record would miss the deletion of an
// older one.

/**
 * The query for a listener. It uses `in` so that it differs from the services' queries, which use `==`. Otherwise the client
 * library would answer those from this listener's last snapshot, and a recalculation right after a change would use stale
 * activities.
 */
export function activitiesOf(parent: 'projectId' | 'jobId', id: string) {
  return query(recordsIn('project_schedules'), where(parent, 'in', [id]));
}

export function concernsOfProject(projectId: string) {
  return query(recordsIn('client_concerns'), where('projectId', '==', projectId));
}

/** Handles a failed read of concerns: logs the error and returns an empty list, because the page also works without concerns. */
export function withoutConcerns(error: unknown): never[] {
  console.warn('Project concern context read skipped:', error);
  return [];
}
