export { AdminClientConcernsScreen as default } from '@/screens/admin/client-concern-details/AdminClientConcernsScreen';
