import { router, type Href } from 'expo-router';

export const toProject = (id: string): Href => ({
  pathname: '/(client)/project-details/[id]',
  params: { id },
});
export const toWorkPhase = (id: string): Href => ({
  pathname: '/(client)/job-overview/[id]',
  params: { id },
});
export const toActivity = (id: string): Href => ({ pathname: '/(client)/task-details/[id]', params: { id } });

export function openDocument(id: string) {
  router.push({ pathname: '/(client)/document-details/[id]', params: { id } });
}

/** Opens the page of the file that an activity has brought. */
export function openActivityFile(taskId: string) {
  router.push({ pathname: '/(client)/document-details/[id]', params: { id: taskId, mode: 'activity' } });
}
