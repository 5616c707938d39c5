export { AdminProjectDetailsScreen as default } from '@/screens/admin/project-details/AdminProjectDetailsScreen';
