import { query, where } from 'firebase/firestore';
import { recordsIn } from '@/session/places';

// A page follows all that it reads: a window of recent records would miss the deletion of an older one.

/**
 * To listen to. It asks in other words than the services do: the client library answers a query that is listened to from
 * the listener's last copy, and a recalculation right after a step would judge the activities as they were before it.
 */
export function activitiesOf(parent: 'projectId' | 'jobId', id: string) {
  return query(recordsIn('project_schedules'), where(parent, 'in', [id]));
}

export function concernsOfProject(projectId: string) {
  return query(recordsIn('client_concerns'), where('projectId', '==', projectId));
}

/** Concerns only add signals to a page, which stands without them. */
export function withoutConcerns(error: unknown): never[] {
  console.warn('Project concern context read skipped:', error);
  return [];
}
