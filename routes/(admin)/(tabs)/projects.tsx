export { AdminProjectsTabScreen as default } from '@/screens/admin/projects/AdminProjectsTabScreen';
