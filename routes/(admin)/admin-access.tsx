export { AdminAccessScreen as default } from '@/screens/admin/admin-access/AdminAccessScreen';
