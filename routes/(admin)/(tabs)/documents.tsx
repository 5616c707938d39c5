export { AdminDocumentsScreen as default } from '@/screens/admin/documents/AdminDocumentsScreen';
