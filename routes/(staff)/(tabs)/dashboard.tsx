export { StaffDashboard as default } from '@/screens/staff/dashboard/StaffDashboard';
