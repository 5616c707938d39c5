import type { ProjectLike } from '@/services/commercial/projects/projectRecord';
import { firstText, textOrNull } from '@/values/text';

/** A project as notices, concerns, reports and activities name it: whose it is, and what it is called. */
export interface ProjectSubject {
  projectId: string;
  projectTitle: string;
  clientId: string | null;
  /** Older projects have none, and belong to the company that their client founded. */
  companyId: string | null;
  requestId: string | null;
}

/** `project` is null when its record is gone. */
export function toProjectSubject(projectId: string, project: ProjectLike | null): ProjectSubject {
  return {
    projectId,
    projectTitle: firstText(project?.title, project?.requestTitle, 'Project'),
    clientId: textOrNull(project?.clientId),
    companyId: textOrNull(project?.companyId) ?? textOrNull(project?.clientId),
    requestId: textOrNull(project?.requestId),
  };
}
