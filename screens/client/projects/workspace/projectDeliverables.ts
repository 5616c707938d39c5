import type { Row } from '@/records/storedRecords';
import type { ClientExperienceData } from '@/screens/client/shared/experience/experienceData';
import type { ClientProjectSummary } from '@/screens/client/shared/experience/projectSummaries';
import { getDocumentFileAddress } from '@/services/commercial/documents/releasedOutputs';
import { keepFirstOfEach, sortNewestFirst } from '@/values/listOrder';
import { readFields } from '@/values/recordShape';
import { firstText, normalizeText, normalizeWord } from '@/values/text';

/** One line of a project's reports and files, with its texts as they are stored. */
export interface ProjectDeliverable {
  id: string;
  title: string;
  type: string;
  /** Any stored time. */
  date: unknown;
  source: 'project' | 'task' | 'document';
  /** The file's address; empty when only its name is known. */
  url: string;
  /** The title of the activity that it belongs to; empty without one. */
  taskTitle: string;
}

const DELIVERABLE_CATEGORY =
  /^(output|deliverable|report|certificate|completion[_ ]file|(task|project)[_ ]output|approved[_ ]report)$/;

/** Newest first, each file once: a final file is stored on its project and as a document. */
export function buildProjectDeliverables(
  summary: ClientProjectSummary | undefined,
  { documentsByProject }: Pick<ClientExperienceData, 'documentsByProject'>,
): ProjectDeliverable[] {
  if (!summary) return [];
  const { project, tasks } = summary;
  const gathered = [
    ...ofProject(project),
    ...tasks.flatMap((task) => [...ofReport(task), ...ofListedFiles(task)]),
    ...(documentsByProject.get(project.id) ?? []).flatMap(ofDocument),
  ];
  const withOwnId = keepFirstOfEach(gathered, ({ id }) => id);
  return sortNewestFirst(
    keepFirstOfEach(withOwnId, ({ id, url }) => url || id),
    ({ date }) => date,
  );
}

/**
 * A file counts as released unless it is "internal_only", even when only its name is known. The home page is stricter.
 */
function isReleased(url: unknown, name: unknown, visibility: unknown): boolean {
  return firstText(url, name) !== '' && normalizeWord(visibility) !== 'internal_only';
}

function ofProject(project: Row<'projects'>): ProjectDeliverable[] {
  const { completionDocumentUrl: url, completionDocumentName: name } = project;
  if (!isReleased(url, name, project.completionDocumentVisibility)) return [];
  return [
    {
      id: `project-completion-${project.id}`,
      title: firstText(name, 'Project completion document'),
      type: 'Completion File',
      date: project.completedAt || project.updatedAt,
      source: 'project',
      url: normalizeText(url),
      taskTitle: '',
    },
  ];
}

function ofReport(task: Row<'project_schedules'>): ProjectDeliverable[] {
  const { approvedTaskReportUrl: url, approvedTaskReportName: name } = task;
  if (!isReleased(url, name, task.approvedTaskReportVisibility)) return [];
  return [
    {
      id: `task-report-${task.id}`,
      title: firstText(name, `${firstText(task.title, 'Activity')} report`),
      type: 'Activity Report',
      date: task.approvedTaskReportAt || task.completedAt || task.updatedAt || task.scheduledDate,
      source: 'task',
      url: normalizeText(url),
      taskTitle: normalizeText(task.title),
    },
  ];
}

/** Older activities list their files themselves. */
function ofListedFiles(task: Row<'project_schedules'>): ProjectDeliverable[] {
  if (!Array.isArray(task.deliverables)) return [];
  return task.deliverables.map((entry: unknown, index) => {
    const file = readFields(entry);
    return {
      id: firstText(file.id, file.documentId, `task-deliverable-${task.id}-${index}`),
      title: firstText(file.title, file.name, file.fileName, 'Activity file'),
      type: firstText(file.category, file.type, 'Deliverable'),
      date: file.releasedAt || file.createdAt || file.uploadedAt,
      source: 'task',
      url: getDocumentFileAddress(file),
      taskTitle: normalizeText(task.title),
    };
  });
}

function ofDocument(document: Row<'client_documents'>): ProjectDeliverable[] {
  const category = firstText(document.category, document.type, document.outputType);
  if (!DELIVERABLE_CATEGORY.test(category.toLowerCase())) return [];
  return [
    {
      id: document.id,
      title: firstText(document.title, document.name, document.fileName, 'Project file'),
      type: firstText(document.categoryLabel, document.category, document.type, 'Deliverable'),
      date: document.releasedAt || document.createdAt || document.uploadedAt || document.updatedAt,
      source: 'document',
      url: getDocumentFileAddress(document),
      taskTitle: normalizeText(document.taskTitle),
    },
  ];
}

/** Uses the clients' words: they know work phases and activities, not jobs and tasks. */
export function formatDeliverableTitle(title: string): string {
  return title
    .replace(/\bjob report\b/gi, 'Work Phase Report')
    .replace(/\bjob output\b/gi, 'Work Phase File')
    .replace(/(?<!\bproject )\btask report\b/gi, 'Activity Report')
    .replace(/\btask output\b/gi, 'Activity File');
}

export function formatDeliverableType(type: string): string {
  const words = type.replace(/[_\s]+/g, ' ').trim();
  return (
    words.replace(/[\p{L}\p{N}]+/gu, (word) => word.charAt(0).toUpperCase() + word.slice(1)) || 'Deliverable'
  );
}
