import type { Row } from '@/session/reads';
import { firstText, normalizeText, textOrNull } from '@/values/text';

export interface ProjectLink {
  linkedProjectId: string | null;
  /** As stored. */
  linkedProjectStatus: string | null;
}

/** Answers which of these projects a request has become. What the request itself says of that comes first. */
export function indexProjectLinks(projects: readonly Row[]): (request: Row) => ProjectLink {
  const statusByProject = new Map<string, string>();
  const projectByRequest = new Map<string, string>();
  for (const project of projects) {
    const status = firstText(project.projectStatus, project.status);
    if (!status) continue;
    statusByProject.set(project.id, status);
    const requestId = normalizeText(project.requestId);
    if (requestId) projectByRequest.set(requestId, project.id);
  }
  return (request) => {
    const namingProject = projectByRequest.get(request.id) ?? '';
    const projectId = firstText(request.linkedProjectId, request.projectId, namingProject);
    const status = firstText(
      request.linkedProjectStatus,
      request.projectStatus,
      statusByProject.get(namingProject),
      statusByProject.get(projectId),
    );
    return { linkedProjectId: textOrNull(projectId), linkedProjectStatus: textOrNull(status) };
  };
}
