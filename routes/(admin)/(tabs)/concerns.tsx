export { AdminConcernsScreen as default } from '@/screens/admin/concerns/AdminConcernsScreen';
