import type { Row } from '@/records/storedRecords';
import type { ScheduleTaskLike } from '@/services/work/activities/activityRecord';
import type { JobLike } from '@/services/work/phases/workPhaseRecord';
import { normalizeWord, textOrNull } from '@/values/text';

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
}

/** A document that names only its activity or its work phase also belongs to the work above it. */
export function resolveDocumentLinks(document: Row<'client_documents'>, work: WorkById): DocumentLinks {
  const taskId = textOrNull(document.taskId);
  const task = work.task(taskId);
  const jobId = textOrNull(document.jobId) ?? textOrNull(task?.jobId);
  const projectId =
    textOrNull(document.projectId) ?? textOrNull(task?.projectId) ?? textOrNull(work.job(jobId)?.projectId);
  return { requestId: textOrNull(document.requestId), projectId, jobId, taskId };
}

/** The level at which the document was released, if it says so. */
export function readOutputLevel({ outputLevel }: Row<'client_documents'>) {
  return (['project', 'job', 'task'] as const).find((level) => level === normalizeWord(outputLevel)) ?? null;
}

export function hasOutputPurpose({ documentPurpose }: Row<'client_documents'>): boolean {
  return /closeout|completion|deliverable|(project|job|task)_output/.test(normalizeWord(documentPurpose));
}
