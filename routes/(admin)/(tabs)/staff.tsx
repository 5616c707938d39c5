export { ManageStaffScreen as default } from '@/screens/admin/staff/ManageStaffScreen';
