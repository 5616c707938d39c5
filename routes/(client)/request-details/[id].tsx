export { RequestDetailsScreen as default } from '@/screens/client/request-details/RequestDetailsScreen';
