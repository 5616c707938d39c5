export { ClientChatAdminScreen as default } from '@/screens/client/chat-admin/ClientChatAdminScreen';
