export { DocumentsScreen as default } from '@/screens/client/documents/DocumentsScreen';
