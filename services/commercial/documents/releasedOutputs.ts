import type { ProjectLike } from '@/services/commercial/projects/projectRecord';
import type { ScheduleTaskLike } from '@/services/work/activities/activityRecord';
import { firstText, normalizeText, normalizeWord } from '@/values/text';

// A deliverable reaches the client as a document, as an activity's report or as a project's final file.

export type OutputSource = 'document' | 'task' | 'project';

/** The id under which clients find a deliverable, from the id of its record. Stored notices hold these. */
export function toOutputId(source: OutputSource, recordId: string): string {
  return `${source}-output-${recordId}`;
}

export interface ReleasedFile {
  url: string;
  /** May be empty. */
  name: string;
}

/** The address of a document's file, whichever field holds it; empty without one. */
export function getDocumentFileAddress(document: Record<string, unknown>): string {
  const { downloadURL, downloadUrl, documentUrl, fileUrl, url } = document;
  return firstText(downloadURL, downloadUrl, documentUrl, fileUrl, url);
}

/**
 * The approved report if it is marked for the client, else the approved evidence if that is. For a marked report without
 * a file the evidence doesn't stand in.
 */
export function getReleasedTaskReport(task: ScheduleTaskLike): ReleasedFile | null {
  if (normalizeWord(task.approvedTaskReportVisibility) === 'client_visible') {
    return toFile(task.approvedTaskReportUrl, task.approvedTaskReportName);
  }
  const isEvidenceReleased =
    normalizeWord(task.completionApprovalStatus) === 'approved' &&
    normalizeWord(task.staffCompletionEvidenceVisibility) === 'client_visible';
  return isEvidenceReleased ? toFile(task.staffCompletionReportUrl, task.staffCompletionReportName) : null;
}

/**
 * The approved report unless it is internal, otherwise the staff's evidence if it was approved and released.
 * For an activity's own page: lists leave out a report without a stated visibility.
 */
export function getActivityFile(task: ScheduleTaskLike): ReleasedFile | null {
  const isReportShown = normalizeWord(task.approvedTaskReportVisibility) !== 'internal_only';
  const isEvidenceShown =
    normalizeWord(task.completionApprovalStatus) === 'approved' &&
    normalizeWord(task.staffCompletionEvidenceVisibility) === 'client_visible';
  const shown = (ofReport: unknown, ofEvidence: unknown) =>
    firstText(isReportShown ? ofReport : '', isEvidenceShown ? ofEvidence : '');
  const url = shown(task.approvedTaskReportUrl, task.staffCompletionReportUrl);
  const name = shown(task.approvedTaskReportName, task.staffCompletionReportName) || 'Approved deliverable';
  return url ? { url, name } : null;
}

/** A project's final file, unless it is marked as internal. */
export function getReleasedFinalFile(project: ProjectLike): ReleasedFile | null {
  if (normalizeWord(project.completionDocumentVisibility) === 'internal_only') return null;
  return toFile(project.completionDocumentUrl, project.completionDocumentName);
}

/** The stored time by which deliverables are sorted. */
export function getOutputTime(record: Record<string, unknown>): unknown {
  return record.updatedAt || record.uploadedAt || record.completedAt || record.approvedAt || record.createdAt;
}

function toFile(address: unknown, name: unknown): ReleasedFile | null {
  const url = normalizeText(address);
  return url ? { url, name: normalizeText(name) } : null;
}
