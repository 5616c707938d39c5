export { AdminClientBroadcastScreen as default } from '@/screens/admin/broadcast/AdminClientBroadcastScreen';
