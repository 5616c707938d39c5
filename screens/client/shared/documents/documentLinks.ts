import type { Row } from '@/records/storedRecords';
import { normalizeCategory, readStoredCategory } from '@/services/commercial/documents/shownCategory';
import type { ScheduleTaskLike } from '@/services/work/activities/activityRecord';
import type { JobLike } from '@/services/work/phases/workPhaseRecord';
import { normalizeText, normalizeWord, textOrNull } from '@/values/text';

export interface DocumentLinks {
  requestId: string | null;
  projectId: string | null;
  jobId: string | null;
  taskId: string | null;
}

/** Finds the work that a document names. */
interface WorkById {
  task: (id: string | null) => ScheduleTaskLike | null;
  job: (id: string | null) => JobLike | null;
  project: (id: string | null) => object | null;
}

/** The levels of the work, the lowest first, with the purposes by which older documents tell theirs. */
const LEVELS = [
  ['task', /task/],
  ['job', /job/],
  ['project', /project|closeout|completion|deliverable/],
] as const;

export type ClientOutputLevel = (typeof LEVELS)[number][0];

/**
 * A document that names only its activity or its work phase also belongs to the work above it. Reports name the work
 * phase or the project as their reference.
 */
export function resolveDocumentLinks(document: Row<'client_documents'>, work: WorkById): DocumentLinks {
  const reference = textOrNull(document.referenceCode);
  const taskId = textOrNull(document.taskId);
  const task = work.task(taskId);
  const jobId = textOrNull(document.jobId) ?? textOrNull(task?.jobId) ?? (work.job(reference) && reference);
  const projectId =
    textOrNull(document.projectId) ??
    textOrNull(task?.projectId) ??
    textOrNull(work.job(jobId)?.projectId) ??
    (work.project(reference) && reference);
  return { requestId: textOrNull(document.requestId), projectId, jobId, taskId };
}

/** The level of the work at which a document was released. Null for quotations, bills and news, and without any work. */
export function findOutputLevel(
  document: Row<'client_documents'>,
  links: DocumentLinks,
): ClientOutputLevel | null {
  const purpose = normalizeWord(document.documentPurpose);
  const released = LEVELS.find(([name]) => name === normalizeWord(document.outputLevel));
  // What was released for the work is no quotation or bill because of its name.
  const category = released ? readStoredCategory(document) : normalizeCategory(document);
  const isOther =
    ['quotation', 'billing', 'broadcast'].includes(category ?? '') ||
    normalizeText(document.relatedBroadcastId) !== '';
  const level =
    released ??
    LEVELS.find(([name]) => links[`${name}Id`]) ??
    LEVELS.find(([, words]) => words.test(purpose));
  return isOther || !level ? null : level[0];
}
