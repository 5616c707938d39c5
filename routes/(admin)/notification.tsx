export { AdminNotificationsScreen as default } from '@/screens/admin/notifications/AdminNotificationsScreen';
