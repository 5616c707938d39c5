export { ClientDocumentDetailsScreen as default } from '@/screens/client/document-details/ClientDocumentDetailsScreen';
