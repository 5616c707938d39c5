import { QuotationReview } from '@/screens/client/quotation-review/QuotationReview';
import { loadQuotationReview } from '@/screens/client/quotation-review/quotationReviewData';
import { RequestPage } from '@/screens/client/shared/requests/RequestPage';
import { useRequestsLoad } from '@/screens/client/shared/requests/useRequestsLoad';
import { useRecordId } from '@/ui/navigation/useRouteParam';

/** The page where a client reads and answers a quotation. */
export function QuotationReviewScreen() {
  const id = useRecordId('id');
  const page = useRequestsLoad(['quotation-review', id], (viewer) => loadQuotationReview(id, viewer), {
    enabled: id !== '',
  });
  return (
    <RequestPage
      load={page}
      title="Quote Review"
      waiting="Loading quote details..."
      failedTitle="Unable to open quote"
      missingText={id ? 'You must be signed in to review this quote.' : 'Quote ID is missing.'}
      staleText={page.error?.message}
    >
      {(quotation, notice) => <QuotationReview {...page} quotation={quotation} notice={notice} />}
    </RequestPage>
  );
}
