import { loadQuotationReview } from '@/screens/client/quotation-review/quotationReviewData';
import { QuotationReview } from '@/screens/client/quotation-review/QuotationReview';
import { RequestUnavailable } from '@/screens/client/shared/requests/RequestUnavailable';
import { useRequestsLoad } from '@/screens/client/shared/requests/useRequestsLoad';
import { LoadingPage } from '@/ui/loading/LoadingPage';
import { Screen } from '@/ui/Screen';
import { useRecordId } from '@/ui/navigation/useRouteParam';

/** Where a client reads an offer and answers it. */
export function QuotationReviewScreen() {
  const id = useRecordId('id');
  const page = useRequestsLoad(['quotation-review', id], (viewer) => loadQuotationReview(id, viewer), {
    enabled: id !== '',
  });
  if (page.loading) return <LoadingPage text="Loading quote details..." />;
  if (page.data) return <QuotationReview {...page} quotation={page.data} />;

  const reason =
    (!id && 'Quotation ID is missing.') ||
    (!page.viewer.account && 'You must be signed in to review this quotation.') ||
    page.error?.message ||
    'Something went wrong while loading this quote.';
  return (
    <Screen
      title="Quote Review"
      back="/(client)/(tabs)/requests"
      onRefresh={page.reload}
      refreshing={page.refreshing}
    >
      <RequestUnavailable title="Unable to open quote" reason={reason} />
    </Screen>
  );
}
