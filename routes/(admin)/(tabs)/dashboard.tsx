export { AdminDashboardScreen as default } from '@/screens/admin/dashboard/AdminDashboardScreen';
