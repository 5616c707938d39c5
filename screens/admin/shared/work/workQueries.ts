import { collection, query, where } from 'firebase/firestore';
import { db } from '@/session/backend';

// A page follows exactly what it reads: a window of recent records would miss the deletion of an older one.

export function activitiesOf(parent: 'projectId' | 'jobId', id: string) {
  return query(collection(db, 'project_schedules'), where(parent, '==', id));
}

export function concernsOfProject(projectId: string) {
  return query(collection(db, 'client_concerns'), where('projectId', '==', projectId));
}

/** Concerns only add signals to a page, which stands without them. */
export function withoutConcerns(error: unknown): never[] {
  console.warn('Project concern context read skipped:', error);
  return [];
}
