export { AdminConcernDetailsScreen as default } from '@/screens/admin/concern-details/AdminConcernDetailsScreen';
