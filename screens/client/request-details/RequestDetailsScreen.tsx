import { RequestDetails } from '@/screens/client/request-details/RequestDetails';
import { loadRequestDetails } from '@/screens/client/request-details/requestDetailsData';
import { RequestUnavailable } from '@/screens/client/shared/requests/RequestUnavailable';
import { useRequestsLoad } from '@/screens/client/shared/requests/useRequestsLoad';
import { LoadingPage } from '@/ui/loading/LoadingPage';
import { Screen } from '@/ui/Screen';
import { useRecordId } from '@/ui/navigation/useRouteParam';

/** Where a client follows one request. */
export function RequestDetailsScreen() {
  const id = useRecordId('id');
  const page = useRequestsLoad(['client-request', id], (viewer) => loadRequestDetails(id, viewer), {
    enabled: id !== '',
  });
  if (page.loading) return <LoadingPage text="Loading request details..." />;
  if (page.data) return <RequestDetails {...page} request={page.data} />;

  const reason =
    (!id && 'Request ID is missing.') ||
    (!page.viewer.account && 'You must be signed in to view this request.') ||
    page.error?.message ||
    'Something went wrong while loading this request.';
  return (
    <Screen
      title="Request Details"
      back="/(client)/(tabs)/requests"
      onRefresh={page.reload}
      refreshing={page.refreshing}
    >
      <RequestUnavailable title="Unable to open request" reason={reason} />
    </Screen>
  );
}
