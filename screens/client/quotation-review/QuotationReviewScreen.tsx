import { loadQuotationReview } from '@/screens/client/quotation-review/quotationReviewData';
import { QuotationReview } from '@/screens/client/quotation-review/QuotationReview';
import { RequestUnavailable } from '@/screens/client/shared/RequestUnavailable';
import { useRequestsLoad } from '@/screens/client/shared/useRequestsLoad';
import { useRouteId } from '@/screens/client/shared/useRouteId';
import { LoadingPage } from '@/ui/LoadingPage';
import { Screen } from '@/ui/Screen';

/** Where a client reads an offer and answers it. */
export function QuotationReviewScreen() {
  const id = useRouteId();
  const page = useRequestsLoad(['quotation-review', id], (viewer) => loadQuotationReview(id, viewer), {
    enabled: id !== '',
  });
  if (page.loading) return <LoadingPage text="Loading quote details..." />;
  if (page.data) return <QuotationReview {...page} quotation={page.data} />;

  const reason =
    (!id && 'Quotation ID is missing.') ||
    (!page.viewer.account && 'You must be signed in to review this quotation.') ||
    page.error?.message;
  return (
    <Screen
      title="Quote Review"
      back="/(client)/(tabs)/requests"
      onRefresh={page.reload}
      refreshing={page.refreshing}
    >
      <RequestUnavailable
        title="Unable to open quote"
        reason={reason || 'Something went wrong while loading this quote.'}
      />
    </Screen>
  );
}
