export { AdminClientMessagesScreen as default } from '@/screens/admin/client-messages/AdminClientMessagesScreen';
