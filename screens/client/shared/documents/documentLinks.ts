import type { Row } from '@/session/reads';
import { normalizeWord, textOrNull } from '@/values/text';

export interface DocumentLinks {
  requestId: string | null;
  projectId: string | null;
  jobId: string | null;
  taskId: string | null;
}

type Find = (id: string | null) => Row | null;

/** A document that names only its activity or its work phase belongs to what stands above them too. */
export function resolveDocumentLinks(document: Row, work: { task: Find; job: Find }): DocumentLinks {
  const taskId = textOrNull(document.taskId);
  const task = work.task(taskId);
  const jobId = textOrNull(document.jobId) ?? textOrNull(task?.jobId);
  const projectId =
    textOrNull(document.projectId) ?? textOrNull(task?.projectId) ?? textOrNull(work.job(jobId)?.projectId);
  return { requestId: textOrNull(document.requestId), projectId, jobId, taskId };
}

/** The level at which the document was released, if it says so. */
export function readOutputLevel({ outputLevel }: Row) {
  return (['project', 'job', 'task'] as const).find((level) => level === normalizeWord(outputLevel)) ?? null;
}

export function hasOutputPurpose({ documentPurpose }: Row): boolean {
  return /closeout|completion|deliverable|(project|job|task)_output/.test(normalizeWord(documentPurpose));
}
