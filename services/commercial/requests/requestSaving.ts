import { changeStoredRequest } from '@/services/commercial/requests/changeStoredRequest';
import { getRequestDisplayStatus } from '@/services/commercial/requests/requestStatus';
import { notifyJobStatus } from '@/services/work/notices/projectNotices';
import { REPEATABLE } from '@/session/marks';
import type { Row } from '@/session/reads';
import { firstText, normalizeText } from '@/values/text';

// Status and notes of a request, as they are set by hand in its client's workspace.

/** The title that administrators have given a request, else its client's. */
export function effectiveRequestTitle(request: Row): string {
  return firstText(request.adminAdjustedTitle, request.title, request.requestType, 'Client Request');
}

/** What `stored` shows as now. `shown` is the page's copy, which knows the status of a project that names the request. */
export function getCurrentDisplayStatus(stored: Row, shown: Row): string {
  return getRequestDisplayStatus(
    stored.status,
    firstText(stored.linkedProjectStatus, shown.linkedProjectStatus),
  );
}

export interface RequestSave {
  /** As the page has it, with its display status. It may be minutes old. */
  shown: Row;
  /** Only when the administrator has confirmed one with his password. `label` is what the client reads. */
  status?: { value: string; label: string };
  /** Only when he has touched them. */
  notes?: string;
  /** For a request that names none. */
  companyId: string;
  /** Drawn once, and again after a success. */
  saveId: string;
}

/**
 * What the administrator hasn't changed stays as it is stored. Answers what the request has now. When the notice of a new
 * status fails the change stays, and the caller hears of it.
 */
export async function saveRequestStatusAndNotes({ shown, status, notes, companyId, saveId }: RequestSave) {
  const { stored, before, fields } = await changeStoredRequest(shown.id, (request) => {
    const current = getCurrentDisplayStatus(request, shown);
    const next = { status: status?.value ?? current, adminNotes: normalizeText(notes ?? request.adminNotes) };
    return { fields: next, result: { stored: request, before: current, fields: next }, mark: REPEATABLE };
  });

  // Also against the page's copy: after a failed notice the new status is the stored one already.
  const isNews = status && (status.value !== before || status.value !== shown.status);
  if (isNews && normalizeText(stored.clientId)) {
    const notice = {
      clientId: stored.clientId,
      companyId: firstText(stored.companyId, companyId),
      requestId: stored.id,
      projectId: stored.projectId,
      jobTitle: effectiveRequestTitle(stored),
      statusLabel: status.label,
    };
    await notifyJobStatus(notice, `${saveId}-${status.value}`);
  }
  return fields;
}
