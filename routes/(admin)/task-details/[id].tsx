export { AdminTaskDetailsScreen as default } from '@/screens/admin/task-details/AdminTaskDetailsScreen';
