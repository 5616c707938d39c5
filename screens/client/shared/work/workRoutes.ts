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

/** Opens the page of a file that isn't a stored document. The address contains everything that the page shows. */
export function openDirectFile(
  id: string,
  file: { directTitle: string; directDescription: string; directUrl: string; directFileName?: string },
) {
  router.push({ pathname: '/(client)/document-details/[id]', params: { id, mode: 'direct', ...file } });
}
