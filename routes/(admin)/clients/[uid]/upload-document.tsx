export { AdminUploadClientDocumentScreen as default } from '@/screens/admin/upload-document/AdminUploadClientDocumentScreen';
