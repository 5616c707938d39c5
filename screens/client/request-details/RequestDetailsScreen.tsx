import { RequestDetails } from '@/screens/client/request-details/RequestDetails';
import { loadRequestDetails } from '@/screens/client/request-details/requestDetailsData';
import { getUnavailableMessage } from '@/screens/client/shared/company/ownRecord';
import { RequestPage } from '@/screens/client/shared/requests/RequestPage';
import { useRequestsLoad } from '@/screens/client/shared/requests/useRequestsLoad';
import { useRecordId } from '@/ui/navigation/useRouteParam';

/** The page where a client follows a request. */
export function RequestDetailsScreen() {
  const id = useRecordId('id');
  const page = useRequestsLoad(['client-request', id], (viewer) => loadRequestDetails(id, viewer), {
    enabled: id !== '',
  });
  return (
    <RequestPage
      load={page}
      title="Request Details"
      waiting="Loading request details..."
      failedTitle="Unable to open request"
      missingText={id ? 'You must be signed in to view this request.' : 'Request ID is missing.'}
      staleText={
        getUnavailableMessage(page)
          ? 'This request could not be refreshed. Showing the latest loaded details.'
          : 'Request refresh paused. Showing the latest loaded details.'
      }
    >
      {(request, notice) => <RequestDetails {...page} request={request} notice={notice} />}
    </RequestPage>
  );
}
