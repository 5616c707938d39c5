import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function QuotationReviewScreen() {
  return <NotBuiltYet title="The quotation review" />;
}
