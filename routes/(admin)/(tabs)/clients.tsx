export { AdminClientsScreen as default } from '@/screens/admin/clients/AdminClientsScreen';
