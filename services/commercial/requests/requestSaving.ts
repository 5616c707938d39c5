import { checkEdit, type Edit } from '@/records/edits';
import { markIn } from '@/records/marks';
import { Refusal } from '@/records/refusals';
import type { Row } from '@/records/storedRecords';
import { changeStoredRequest, requestReference } from '@/services/commercial/requests/changeStoredRequest';
import { getNamedProjectId } from '@/services/commercial/requests/projectLink';
import {
  claimsSentQuotation,
  getRequestDisplayStatus,
  isQuotationSent,
} from '@/services/commercial/requests/requestStatus';
import { prepareClientNotification } from '@/services/communication/notices/prepareClientNotification';
import { buildRequestStatusNotice } from '@/services/work/projectNotices';
import { toStatusWords } from '@/values/statusWords';
import { firstText, normalizeText, textOrNull } from '@/values/text';

// The status and notes of a request, which administrators set by hand in its client's workspace.

/** The title that administrators have given a request, else the client's own. */
export function effectiveRequestTitle(request: Row<'project_requests'>): string {
  return firstText(request.adminAdjustedTitle, request.title, request.requestType, 'Client Request');
}

const LIVE_PROJECT = 'active';

/** Once there is a project, how that one stands is the request's status too. */
export function hasProject(request: Row<'project_requests'>): boolean {
  return (
    Boolean(request.convertedToProject) ||
    firstText(getNamedProjectId(request), request.linkedProjectStatus) !== ''
  );
}

/** Why an administrator can't set this status by hand, in a sentence; empty when he can. */
export function getStatusRefusal(request: Row<'project_requests'>, status: string): string {
  if (hasProject(request)) return 'This request has become a project, whose own status counts.';
  if (status === LIVE_PROJECT) return 'Use "Activate" to make this request a live project.';
  return claimsSentQuotation(status) && !isQuotationSent(request)
    ? 'No quotation has been sent yet. Send it from the page of this request.'
    : '';
}

/** The display status of `stored`. `shown` is the page's copy, which knows of a project that only names the request. */
export function getCurrentDisplayStatus(
  stored: Row<'project_requests'>,
  shown: Row<'project_requests'>,
): string {
  return getRequestDisplayStatus(stored, firstText(stored.linkedProjectStatus, shown.linkedProjectStatus));
}

/** What administrators set by hand. */
export interface SetByHand {
  /** As it is stored. */
  status: string;
  adminNotes: string;
}

export interface RequestSave {
  /** As the page has it, with its display status. It may be minutes old. */
  shown: Row<'project_requests'>;
  /** Only when the administrator has confirmed one with his password. */
  status?: string;
  /** Only when he has touched them. */
  notes?: string;
  /** What he knows of both although `shown` doesn't say it. */
  known?: Edit<SetByHand>['known'];
  /** The client's company, for a request that names none. */
  companyId: string;
}

/**
 * Stores what the administrator has changed, and returns these fields. A new status is stored together with the client's
 * notice.
 */
export async function saveRequestStatusAndNotes(save: RequestSave) {
  const { shown, status, companyId } = save;
  const saved = await changeStoredRequest(shown.id, (stored, transaction) => {
    const current = getCurrentDisplayStatus(stored, shown);
    const isNews = status !== undefined && status !== current && status !== stored.status;
    const notes = checkNotes(save, stored);
    if (isNews) checkStatus(status, save, { stored, current });
    const fields = { ...(isNews && { status }), ...notes };
    const notice = isNews ? prepareNotice(stored, status, companyId) : null;
    notice?.write(transaction);
    const mark = markIn(requestReference(shown.id), (now) =>
      (['status', 'adminNotes'] as const).every(
        (field) => !(field in fields) || now[field] === fields[field],
      ),
    );
    return { fields, result: { fields, notice }, mark };
  });
  await saved.notice?.queueEmail();
  return saved.fields;
}

/** The notes if they are to be written. Throws once when a colleague's would be replaced. */
export function checkNotes(
  { notes, shown, known = [] }: Pick<RequestSave, 'notes' | 'shown' | 'known'>,
  stored: Row<'project_requests'>,
) {
  if (notes === undefined) return {};
  const [before, now] = [shown, stored].map((request) => ({ adminNotes: normalizeText(request.adminNotes) }));
  return checkEdit({ entries: { adminNotes: notes }, known: [before!, ...known] }, now!, {
    adminNotes: 'The text of the notes',
  });
}

function checkStatus(
  status: string,
  { shown, known = [] }: RequestSave,
  { stored, current }: { stored: Row<'project_requests'>; current: string },
) {
  // Only the page knows of a project that names the request, and only the record of what has been sent meanwhile.
  const refusal = hasProject(shown) ? getStatusRefusal(shown, status) : getStatusRefusal(stored, status);
  if (refusal) throw new Refusal(refusal);
  const isKnown = known.some((before) => 'status' in before && before.status === stored.status);
  if (!isKnown && current !== getCurrentDisplayStatus(shown, shown)) {
    throw new Refusal(
      `The status of this request has changed meanwhile to "${toStatusWords(current)}". Please look at it again.`,
    );
  }
}

function prepareNotice(request: Row<'project_requests'>, status: string, companyId: string) {
  if (!normalizeText(request.clientId)) return null;
  return prepareClientNotification(
    buildRequestStatusNotice({
      clientId: textOrNull(request.clientId),
      companyId: firstText(request.companyId, companyId),
      requestId: request.id,
      projectId: textOrNull(request.projectId),
      requestTitle: effectiveRequestTitle(request),
      status,
    }),
  );
}
