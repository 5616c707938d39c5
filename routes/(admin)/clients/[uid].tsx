export { AdminClientDetailsScreen as default } from '@/screens/admin/client-details/AdminClientDetailsScreen';
