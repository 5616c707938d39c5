import type { Row } from '@/session/storedRecords';
import { firstText, normalizeText } from '@/values/text';

/**
 * The stored statuses of projects, by project and by request, for lists of requests: older requests don't hold the status
 * of their project. Each list has its own rule for which of the two comes first.
 */
export function indexProjectStatuses(projects: readonly Row<'projects'>[]) {
  const statusByProject = new Map<string, string>();
  const statusByRequest = new Map<string, string>();
  for (const project of projects) {
    const status = firstText(project.projectStatus, project.status);
    if (!status) continue;
    statusByProject.set(project.id, status);
    statusByRequest.set(normalizeText(project.requestId), status);
  }
  return { statusByProject, statusByRequest };
}
