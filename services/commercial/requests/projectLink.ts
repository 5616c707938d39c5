import type { Row } from '@/records/storedRecords';
import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import { countDaysToTarget } from '@/services/commercial/requests/targetDays';
import { firstText, normalizeText, textOrNull } from '@/values/text';

// Which project a request has become, and how that stands. A request of today says both itself, and whatever changes the
// project's status changes its copy in the request. Older ones say less, and some only their project knows.

export interface ProjectLink {
  linkedProjectId: string | null;
  /** As stored. */
  linkedProjectStatus: string | null;
  /** When it was completed, if it has been reopened since. */
  previousCompletedAt: unknown;
}

/** Returns what finds the link of a request among these projects. Made once, it takes a list of thousands. */
export function indexProjectLinks(
  projects: readonly Row<'projects'>[],
): (request: Row<'project_requests'>) => ProjectLink {
  const statusById = new Map(projects.map((project) => [project.id, readStatus(project)]));
  const completionById = new Map(projects.map((project) => [project.id, project.previousCompletedAt]));
  const idByRequest = new Map<string, string>();
  for (const { id, requestId } of projects) {
    const key = normalizeText(requestId);
    // Of several the last counts, but not one that doesn't say how it stands.
    if (key && (statusById.get(id) || !idByRequest.has(key))) idByRequest.set(key, id);
  }
  return (request) => {
    const namingId = idByRequest.get(request.id) ?? '';
    const id = getNamedProjectId(request) || namingId;
    const status = firstText(
      request.linkedProjectStatus,
      statusById.get(id),
      // The one that the request names may be gone.
      statusById.get(namingId),
      // Nobody keeps this older copy up to date.
      request.projectStatus,
    );
    return {
      linkedProjectId: textOrNull(id),
      linkedProjectStatus: textOrNull(status),
      previousCompletedAt: completionById.get(id) ?? null,
    };
  };
}

/** Empty when the request names none. */
export function getNamedProjectId(request: ProjectRequestLike): string {
  return firstText(request.linkedProjectId, request.projectId);
}

/**
 * Whether the request says all of it itself, so that its project needn't be read. When it seems late, only the project knows
 * whether it was completed in time.
 */
export function hasWholeProjectLink(request: ProjectRequestLike): boolean {
  const status = normalizeText(request.linkedProjectStatus);
  const seemsLate = (countDaysToTarget(request, status) ?? 0) < 0;
  return getNamedProjectId(request) !== '' && status !== '' && !seemsLate;
}

function readStatus({
  manualStatusOverride,
  projectStatus,
  status,
  workflowStatus,
}: Row<'projects'>): string {
  // On activities the same field is a flag.
  const override = typeof manualStatusOverride === 'string' ? manualStatusOverride : '';
  return firstText(override, projectStatus, status, workflowStatus);
}
