export { QuotationReviewScreen as default } from '@/screens/client/quotation-review/QuotationReviewScreen';
