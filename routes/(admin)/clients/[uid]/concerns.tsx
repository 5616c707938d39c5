export { AdminClientConcernsScreen as default } from '@/screens/admin/client-concerns/AdminClientConcernsScreen';
