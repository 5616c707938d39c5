export { StaffTaskDetailsScreen as default } from '@/screens/staff/task-details/StaffTaskDetailsScreen';
