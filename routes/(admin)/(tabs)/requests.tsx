export { AdminRequestsTabScreen as default } from '@/screens/admin/requests/AdminRequestsTabScreen';
