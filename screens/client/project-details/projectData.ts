import type { Row } from '@/records/storedRecords';
import { getVisibleDocuments } from '@/screens/client/shared/company/companyDocuments';
import type { CompanyViewer } from '@/screens/client/shared/company/useCompanyLoad';
import { readActivitiesOf, readProjectWithPhases } from '@/screens/client/shared/delivery/companyWork';
import { type OutputItem, toOutputItem } from '@/screens/client/shared/delivery/outputItems';
import { toFinalFileId } from '@/screens/client/shared/documents/projectItems';
import {
  buildClientProjectSummaries,
  type ClientProjectSummary,
} from '@/screens/client/shared/experience/projectSummaries';
import {
  getDocumentFileAddress,
  getReleasedFinalFile,
} from '@/services/commercial/documents/releasedOutputs';
import type { ProjectLike } from '@/services/commercial/projects/projectRecord';
import {
  deriveOperationalJobStatus,
  deriveOperationalTaskStatus,
  type OperationalJobStatus,
  type OperationalTaskStatus,
} from '@/services/work/statusDerivation';
import { groupBy } from '@/values/groupBy';
import { firstText, normalizeText } from '@/values/text';

export interface ActivityRow {
  task: Row<'project_schedules'>;
  /** The activity's own status, regardless of its neighbours. */
  status: OperationalTaskStatus;
}

export interface PhaseCard {
  job: Row<'projects/jobs'>;
  status: OperationalJobStatus;
  activities: ActivityRow[];
}

export interface ProjectWorkspace {
  summary: ClientProjectSummary;
  phases: PhaseCard[];
  /** Activities that belong to none of the project's work phases. */
  otherActivities: ActivityRow[];
  outputs: OutputItem[];
}

/** Null when the company has no such project. */
export async function loadProjectWorkspace(
  projectId: string,
  { scope, profile }: Pick<CompanyViewer, 'scope' | 'profile'>,
): Promise<ProjectWorkspace | null> {
  const [{ project, jobs }, tasks, documents] = await Promise.all([
    readProjectWithPhases(projectId, scope, profile),
    readActivitiesOf({ projectId }, scope),
    getVisibleDocuments(scope, profile),
  ]);
  if (!project) return null;

  const jobsByProject = new Map([[projectId, jobs]]);
  const [summary] = buildClientProjectSummaries({ projects: [project], jobsByProject, tasks });
  const phaseIds = new Set(jobs.map(({ id }) => id));
  const byPhase = groupBy(tasks, ({ jobId }) =>
    phaseIds.has(normalizeText(jobId)) ? normalizeText(jobId) : '',
  );
  const rowsOf = (id: string) =>
    (byPhase.get(id) ?? []).map((task) => ({ task, status: deriveOperationalTaskStatus(task) }));
  return {
    summary: summary!,
    phases: jobs.map((job) => ({
      job,
      status: deriveOperationalJobStatus(byPhase.get(job.id) ?? []),
      activities: rowsOf(job.id),
    })),
    otherActivities: rowsOf(''),
    outputs: buildProjectOutputItems(project, documents),
  };
}

/** The project's documents. Its final file comes first, unless it is one of the documents. */
export function buildProjectOutputItems(
  project: Row<'projects'>,
  documents: readonly Row<'client_documents'>[],
): OutputItem[] {
  const own = documents.filter(
    (document) =>
      [document.projectId, document.referenceCode].map(normalizeText).includes(project.id) &&
      getDocumentFileAddress(document),
  );
  const items = own.map((document) => toOutputItem(document, 'Shared project output'));
  const finalFile = getReleasedFinalFile(project);
  if (!finalFile || own.some((document) => getDocumentFileAddress(document) === finalFile.url)) return items;
  const finalItem = {
    id: toFinalFileId(project.id),
    title: finalFile.name || 'Final project output',
    subtitle: firstText(project.completionMessage, 'Final approved project output'),
  };
  return [finalItem, ...items];
}

export function getProjectCategory({ requestType, category, projectType }: Row<'projects'>): string {
  return firstText(requestType, category, projectType, 'Project');
}

export function getProjectDescription({
  description,
  adminScopeSummary,
  completionMessage,
}: ProjectLike): string {
  return firstText(
    description,
    adminScopeSummary,
    completionMessage,
    'No project summary has been added yet.',
  );
}
