export { StaffNotificationsScreen as default } from '@/screens/staff/notifications/StaffNotificationsScreen';
