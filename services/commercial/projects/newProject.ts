import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import { getRequestTypeDisplayLabel, isCustomRequestType } from '@/services/commercial/requests/requestTypes';

interface Beginning {
  clientId: unknown;
  /** Null for a renewal that needs no request. */
  requestId: string | null;
  title: unknown;
  /** Of the catalogue. A service of the client's own has that label too, beside the name that he gave it. */
  requestType: unknown;
}

/** What every project begins with, whichever way it comes out of a request. Each way adds what only it stores. */
export function beginProject<Own extends Beginning>(request: ProjectRequestLike, own: Own) {
  const isCustom = isCustomRequestType(request);
  return {
    ...own,
    ...(isCustom && { requestType: getRequestTypeDisplayLabel(request) }),
    requestTypeWasCustom: isCustom,
    status: 'active',
    projectStatus: 'active',
    approvalStatus: 'approved_by_client',
  };
}
