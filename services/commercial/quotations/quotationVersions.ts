import type {
  QuotationDecisionStatus,
  QuotationVersion,
  QuotationVersionLike,
} from '@/services/commercial/quotations/quotationRecord';
import { readStoredEntries, toNumber } from '@/values/recordShape';
import { readMoment } from '@/values/storedTimes';
import { normalizeText, normalizeWord, textOrNull } from '@/values/text';

// The versions of a quotation, one for each time that it was sent. These functions take a history as it is stored or as
// it was read, and leave it unchanged. They return the versions sorted, with all their stored fields.

/** The client's answer, as it is written onto a version. */
export interface QuotationAnswer {
  /** Drawn by the form. It tells this answer from another one that the same person gives in the same words. */
  id?: string;
  status: QuotationDecisionStatus;
  reason?: unknown;
  note?: unknown;
  decidedBy?: unknown;
  decidedByName?: unknown;
}

/** Oldest first. */
export function sortQuotationHistoryChronologically(history: readonly QuotationVersion[]): QuotationVersion[];
export function sortQuotationHistoryChronologically(history: unknown): QuotationVersionLike[];
export function sortQuotationHistoryChronologically(history: unknown): QuotationVersionLike[] {
  const versions: QuotationVersionLike[] = readStoredEntries(history);
  return versions.sort((one, other) => getSentMillis(one) - getSentMillis(other));
}

/** The version that was sent last: it is the one that counts. */
export function getLatestQuotationHistoryEntry(history: readonly QuotationVersion[]): QuotationVersion | null;
export function getLatestQuotationHistoryEntry(history: unknown): QuotationVersionLike | null;
export function getLatestQuotationHistoryEntry(history: unknown): QuotationVersionLike | null {
  return sortQuotationHistoryChronologically(history).at(-1) ?? null;
}

/** The number of the next version. Older versions without a number are counted too. */
export function getNextQuotationHistoryVersionNumber(history: unknown): number {
  const versions = sortQuotationHistoryChronologically(history);
  return Math.max(versions.length, ...versions.map(readVersionNumber)) + 1;
}

/** The number to show for a version: its own, else its place in the history. */
export function resolveQuotationHistoryVersionNumber(
  version: QuotationVersionLike | null | undefined,
  history: unknown,
): number {
  const own = readVersionNumber(version);
  if (own) return own;
  const versions = sortQuotationHistoryChronologically(history);
  const place = versions.findIndex((other) => isSameVersion(other, version)) + 1;
  return place || Math.max(versions.length, 1);
}

/** 0 for a version that doesn't say when it was sent. */
export function getSentMillis(version: QuotationVersionLike | null | undefined): number {
  return readMoment(version?.sentAt, (text) => new Date(text))?.getTime() ?? 0;
}

export function isSameVersion(
  one: QuotationVersionLike | null | undefined,
  other: QuotationVersionLike | null | undefined,
): boolean {
  return getVersionKey(one) === getVersionKey(other);
}

/** Older versions have no id: those are told apart by their time, file and title. */
function getVersionKey(version: QuotationVersionLike | null | undefined): string {
  if (!version) return '';
  const marks = [
    version.quotationFileId,
    version.quotationFileUrl,
    version.quotationFileName,
    version.quotationFileTitle,
    version.adjustedTitle,
  ];
  return normalizeText(version.versionId) || [getSentMillis(version), ...marks.map(normalizeText)].join('|');
}

function readVersionNumber(version: QuotationVersionLike | null | undefined): number {
  return Math.max(toNumber(version?.versionNumber) ?? 0, 0);
}

/** Writes the client's answer onto the latest version. */
export function applyQuotationDecisionToLatestHistory(
  history: unknown,
  answer: QuotationAnswer,
  decidedAt: Date | null = new Date(),
): QuotationVersionLike[] {
  return changeLast(history, () => true, buildVersionAnswer(answer, decidedAt));
}

export function buildVersionAnswer(answer: QuotationAnswer, decidedAt: Date | null) {
  const isApproval = answer.status === 'approved';
  return {
    clientDecisionStatus: answer.status,
    clientDecision: answer.status,
    clientDecisionReason: textOrNull(answer.reason),
    clientApprovalNote: isApproval ? textOrNull(answer.note) : null,
    clientDecisionAt: decidedAt,
    clientDecisionBy: textOrNull(answer.decidedBy),
    clientDecisionByName: textOrNull(answer.decidedByName),
    clientDecisionId: textOrNull(answer.id),
    ...(isApproval && { approvedAt: decidedAt }),
  };
}

/** Writes the client's note onto the version that he approved, even if there is a newer one. */
export function applyApprovalNoteToLatestApprovedQuotationHistory(
  history: unknown,
  note: unknown,
): QuotationVersionLike[] {
  const clientApprovalNote = normalizeText(note);
  return changeLast(history, (version) => clientApprovalNote !== '' && isMarkedApproved(version), {
    clientApprovalNote,
  });
}

/** Names the project that was made from the approved version. */
export function applyProjectLinkToLatestApprovedQuotationHistory(
  history: unknown,
  link: { projectId?: unknown; linkedProjectId?: unknown; approvedAt?: unknown },
): QuotationVersionLike[] {
  const projectId = normalizeText(link.projectId) || normalizeText(link.linkedProjectId);
  const isLinked = (version: QuotationVersionLike) => projectId !== '' && isApprovedVersion(version);
  return changeLast(history, isLinked, (version) => ({
    linkedProjectId: projectId,
    projectId,
    approvedAt: link.approvedAt ?? version.approvedAt ?? new Date(),
  }));
}

/** Whether the client approved this very version, by its present field or the older one. */
export function isApprovedVersion(version: QuotationVersionLike): boolean {
  return (
    isMarkedApproved(version) || ['approved', 'accepted'].includes(normalizeWord(version.clientDecision))
  );
}

function isMarkedApproved(version: QuotationVersionLike): boolean {
  return normalizeWord(version.clientDecisionStatus) === 'approved';
}

function changeLast(
  history: unknown,
  fits: (version: QuotationVersionLike) => boolean,
  change: QuotationVersionLike | ((version: QuotationVersionLike) => QuotationVersionLike),
): QuotationVersionLike[] {
  const versions = sortQuotationHistoryChronologically(history);
  const index = versions.findLastIndex(fits);
  return versions.map((version, place) =>
    place === index ? { ...version, ...(typeof change === 'function' ? change(version) : change) } : version,
  );
}
