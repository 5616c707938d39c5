export { AdminClientProjectsScreen as default } from '@/screens/admin/client-projects/AdminClientProjectsScreen';
