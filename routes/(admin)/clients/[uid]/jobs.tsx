export { AdminClientJobsScreen as default } from '@/screens/admin/client-requests/AdminClientJobsScreen';
