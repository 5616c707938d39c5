export { AdminRequestDetailsScreen as default } from '@/screens/admin/request-details/AdminRequestDetailsScreen';
