import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminUploadClientDocumentScreen() {
  return <NotBuiltYet title="Uploading documents" back />;
}
