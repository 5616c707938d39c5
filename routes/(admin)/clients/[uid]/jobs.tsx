export { AdminClientJobsScreen as default } from '@/screens/admin/client-jobs/AdminClientJobsScreen';
