export { StaffLayout as default } from '@/shell/staff/StaffLayout';
