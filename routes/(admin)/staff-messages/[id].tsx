export { AdminStaffMessageDetailScreen as default } from '@/screens/admin/staff-message/AdminStaffMessageDetailScreen';
