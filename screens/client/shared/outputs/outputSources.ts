import type { Row } from '@/records/storedRecords';
import {
  type DocumentLinks,
  hasOutputPurpose,
  readOutputLevel,
} from '@/screens/client/shared/documents/documentLinks';
import type { ClientOutputItem, ClientOutputLevel } from '@/screens/client/shared/outputs/outputItem';
import {
  getDocumentFileAddress,
  getReleasedFinalFile,
  getReleasedTaskReport,
  toOutputId,
} from '@/services/commercial/documents/releasedOutputs';
import { firstText, normalizeText, normalizeWord, textOrNull } from '@/values/text';

/** What a record says of the file that it releases. */
export type Release = Omit<
  ClientOutputItem,
  'otherIds' | 'fileType' | 'createdAtLabel' | 'sortTime' | 'project' | 'job' | 'task'
>;

export function describeDocument(document: Row<'client_documents'>, links: DocumentLinks): Release | null {
  const url = getDocumentFileAddress(document);
  if (!url || !isStrictOutputDocument(document)) return null;
  const { title, documentName, fileName, name, description, documentPurpose } = document;
  const shownTitle = firstText(title, documentName, fileName, name, 'Released deliverable');
  return {
    id: toOutputId('document', document.id),
    title: shownTitle,
    subtitle: firstText(
      description,
      normalizeText(documentPurpose).replaceAll('_', ' '),
      'Shared deliverable',
    ),
    description: textOrNull(description),
    level: getDocumentLevel(document),
    source: 'client_document',
    fileName: firstText(fileName, name, shownTitle),
    url,
    ...links,
    category: textOrNull(document.category) ?? textOrNull(documentPurpose),
    statusLabel: 'Released',
  };
}

export function describeTaskReport(task: Row<'project_schedules'>): Release | null {
  const report = getReleasedTaskReport(task);
  if (!report) return null;
  const title = firstText(report.name, task.title, 'Released activity deliverable');
  return {
    id: toOutputId('task', task.id),
    title,
    subtitle: `${firstText(task.title, 'Approved activity')} deliverable`,
    description: textOrNull(task.notes),
    level: 'task',
    source: 'task_report',
    fileName: title,
    url: report.url,
    requestId: textOrNull(task.requestId),
    projectId: textOrNull(task.projectId),
    jobId: textOrNull(task.jobId),
    taskId: task.id,
    category: 'Activity Report',
    statusLabel: 'Approved & Released',
  };
}

export function describeFinalFile(project: Row<'projects'>): Release | null {
  const file = getReleasedFinalFile(project);
  if (!file) return null;
  const title = firstText(file.name, project.title, project.requestTitle, 'Final project deliverable');
  return {
    id: toOutputId('project', project.id),
    title,
    subtitle: firstText(project.completionMessage, 'Final project deliverable released for client access'),
    description: textOrNull(project.completionMessage),
    level: 'project',
    source: 'project_completion',
    fileName: title,
    url: file.url,
    requestId: textOrNull(project.requestId),
    projectId: project.id,
    jobId: null,
    taskId: null,
    category: 'Project Closeout',
    statusLabel: 'Released',
  };
}

/**
 * Whether a document is a deliverable. Quotations, broadcasts and general documents never are, whatever they are linked
 * to.
 */
function isStrictOutputDocument(document: Row<'client_documents'>): boolean {
  const isOther =
    ['quotation', 'broadcast'].includes(normalizeWord(document.category)) ||
    /quotation|broadcast|general/.test(normalizeWord(document.documentPurpose)) ||
    normalizeWord(document.source) === 'admin_broadcast' ||
    normalizeWord(document.outputLevel) === 'general';
  return !isOther && (findStatedLevel(document) !== null || hasOutputPurpose(document));
}

function getDocumentLevel(document: Row<'client_documents'>): ClientOutputLevel {
  const purpose = normalizeWord(document.documentPurpose);
  return (
    findStatedLevel(document) ??
    (['job', 'task'] as const).find((level) => purpose.includes(level)) ??
    'project'
  );
}

/** The level that a document states. Older documents only show it by what they are linked to. */
function findStatedLevel(document: Row<'client_documents'>): ClientOutputLevel | null {
  const linked = (['task', 'job', 'project'] as const).find((level) => normalizeText(document[`${level}Id`]));
  return readOutputLevel(document) ?? linked ?? null;
}
