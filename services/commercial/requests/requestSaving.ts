import { changeStoredRequest, requestReference } from '@/services/commercial/requests/changeStoredRequest';
import { getRequestDisplayStatus } from '@/services/commercial/requests/requestStatus';
import { buildJobStatusNotice } from '@/services/work/notices/projectNotices';
import { prepareClientNotification } from '@/services/work/notices/sendClientNotification';
import { markIn } from '@/session/marks';
import type { Row } from '@/session/storedRecords';
import { firstText, normalizeText, textOrNull } from '@/values/text';

// The status and notes of a request, which administrators set by hand in its client's workspace.

/** The title that administrators have given a request, else the client's own. */
export function effectiveRequestTitle(request: Row<'project_requests'>): string {
  return firstText(request.adminAdjustedTitle, request.title, request.requestType, 'Client Request');
}

/** The display status of `stored`. `shown` is the page's copy, which knows of a project that only names the request. */
export function getCurrentDisplayStatus(
  stored: Row<'project_requests'>,
  shown: Row<'project_requests'>,
): string {
  return getRequestDisplayStatus(
    stored.status,
    firstText(stored.linkedProjectStatus, shown.linkedProjectStatus),
  );
}

export interface RequestSave {
  /** As the page has it, with its display status. It may be minutes old. */
  shown: Row<'project_requests'>;
  /** Only when the administrator has confirmed one with his password. `label` is what the client reads. */
  status?: { value: string; label: string };
  /** Only when he has touched them. */
  notes?: string;
  /** The client's company, for a request that names none. */
  companyId: string;
}

/**
 * What the administrator hasn't changed stays as it is stored. Returns the status and notes that the request has now.
 * A new status is stored together with the client's notice.
 */
export async function saveRequestStatusAndNotes({ shown, status, notes, companyId }: RequestSave) {
  const saved = await changeStoredRequest(shown.id, (stored, transaction) => {
    const current = getCurrentDisplayStatus(stored, shown);
    const fields = {
      status: status?.value ?? current,
      adminNotes: normalizeText(notes ?? stored.adminNotes),
    };
    const isNews = status && status.value !== current && status.value !== stored.status;
    const notice = isNews ? prepareNotice(stored, status.label, companyId) : null;
    notice?.write(transaction);
    const mark = markIn(
      requestReference(shown.id),
      (now) => now.status === fields.status && now.adminNotes === fields.adminNotes,
    );
    return { fields, result: { fields, notice }, mark };
  });
  saved.notice?.queueEmail();
  return saved.fields;
}

function prepareNotice(request: Row<'project_requests'>, statusLabel: string, companyId: string) {
  if (!normalizeText(request.clientId)) return null;
  return prepareClientNotification(
    buildJobStatusNotice({
      clientId: textOrNull(request.clientId),
      companyId: firstText(request.companyId, companyId),
      requestId: request.id,
      projectId: textOrNull(request.projectId),
      jobTitle: effectiveRequestTitle(request),
      statusLabel,
    }),
  );
}
