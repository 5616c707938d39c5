export { ClientNotificationsScreen as default } from '@/screens/client/notifications/ClientNotificationsScreen';
