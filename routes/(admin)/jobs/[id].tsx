export { AdminJobDetailsScreen as default } from '@/screens/admin/job-details/AdminJobDetailsScreen';
