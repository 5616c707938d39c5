import type { Href } from 'expo-router';
import type { Row } from '@/records/storedRecords';
import {
  getDocumentFileAddress,
  getOutputTime,
  getReleasedFinalFile,
  getReleasedTaskReport,
  toOutputId,
} from '@/services/commercial/documents/releasedOutputs';
import { keepFirstOfEach, sortNewestFirst } from '@/values/listOrder';
import { firstText, normalizeText, normalizeWord } from '@/values/text';

/** A released deliverable that the home page points out until the member dismisses it. */
export interface ClientOutputHighlight {
  id: string;
  title: string;
  subtitle: string;
  levelLabel: string;
  /**
   * What the device remembers of a dismissed deliverable. A key that contains the file's address lets a new file show
   * again.
   */
  dismissKey: string;
  route: Href;
}

interface Released extends Omit<ClientOutputHighlight, 'route'> {
  /** When it was released. */
  time: unknown;
  projectId: string;
  url: string;
}

const LEVEL_LABELS = new Map([
  ['task', 'Activity Deliverable'],
  ['job', 'Task Deliverable'],
  ['project', 'Project Deliverable'],
]);
const OUTPUT_PURPOSES = new Set(['job_report_output', 'project_milestone_report', 'final_project_closeout']);

/** Newest first. A project's final file can also be one of its documents; then only the document is listed. */
export function listOutputHighlights(records: {
  documents: readonly Row<'client_documents'>[];
  schedule: readonly Row<'project_schedules'>[];
  projects: readonly Row<'projects'>[];
}): ClientOutputHighlight[] {
  const released = [
    records.documents.flatMap(ofDocument),
    records.schedule.flatMap(ofActivity),
    records.projects.flatMap(ofProject),
  ].flatMap(newestFirst);
  return newestFirst(keepFirstOfEach(released, ({ projectId, url }) => `${projectId}|${url}`)).map(
    ({ id, title, subtitle, levelLabel, dismissKey }) => ({
      id,
      title,
      subtitle,
      levelLabel,
      dismissKey,
      route: { pathname: '/(client)/outputs/[id]', params: { id } },
    }),
  );
}

function newestFirst(outputs: readonly Released[]): Released[] {
  return sortNewestFirst(outputs, ({ time }) => time);
}

function isClientVisibleOutputDocument(document: Row<'client_documents'>): boolean {
  return (
    normalizeWord(document.visibility) !== 'internal_only' &&
    (LEVEL_LABELS.has(normalizeWord(document.outputLevel)) ||
      OUTPUT_PURPOSES.has(normalizeWord(document.documentPurpose)))
  );
}

function ofDocument(record: Row<'client_documents'>): Released | [] {
  const url = isClientVisibleOutputDocument(record) && getDocumentFileAddress(record);
  if (!url) return [];
  return {
    time: getOutputTime(record),
    url,
    projectId: normalizeText(record.projectId),
    id: toOutputId('document', record.id),
    dismissKey: `document-output:${record.id}`,
    title: firstText(record.title, record.documentName, record.fileName, 'Released deliverable'),
    subtitle: firstText(
      record.description,
      normalizeText(record.documentPurpose).replaceAll('_', ' '),
      'A shared deliverable has been released.',
    ),
    levelLabel: LEVEL_LABELS.get(normalizeWord(record.outputLevel)) ?? 'Project Deliverable',
  };
}

function ofActivity(record: Row<'project_schedules'>): Released | [] {
  const file = getReleasedTaskReport(record);
  if (!file) return [];
  const title = normalizeText(record.title);
  return {
    time: getOutputTime(record),
    url: file.url,
    projectId: normalizeText(record.projectId),
    id: toOutputId('task', record.id),
    dismissKey: `task-output:${record.id}:${file.url}`,
    title: firstText(file.name, title, 'Released activity deliverable'),
    subtitle: title
      ? `${title} is now available to your team.`
      : 'A shared activity deliverable has been released.',
    levelLabel: 'Activity Deliverable',
  };
}

function ofProject(record: Row<'projects'>): Released | [] {
  const file = getReleasedFinalFile(record);
  if (!file) return [];
  return {
    time: getOutputTime(record),
    url: file.url,
    projectId: record.id,
    id: toOutputId('project', record.id),
    dismissKey: `project-final-output:${record.id}:${file.url}`,
    title: firstText(file.name, record.title, record.requestTitle, 'Final project deliverable'),
    subtitle: firstText(
      record.completionMessage,
      'A final project deliverable has been released for client access.',
    ),
    levelLabel: 'Project File',
  };
}
