import { query, where } from 'firebase/firestore';
import { recordsIn } from '@/records/places';

// A page follows all that it reads: a window of recent records would miss the deletion of an older one.

/**
 * A query to listen to. It differs in form from those of the services on purpose: while a query is listened to, the
 * client library serves it from the listener's last copy, and a recalculation right after a step would see the old
 * activities.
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
