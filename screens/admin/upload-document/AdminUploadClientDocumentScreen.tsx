import { loadUploadContext } from '@/screens/admin/upload-document/documentUpload';
import { UploadForm } from '@/screens/admin/upload-document/UploadForm';
import { LoadingPage } from '@/ui/loading/LoadingPage';
import { useLoad } from '@/ui/loading/useLoad';
import { useRecordId, useRouteParam } from '@/ui/navigation/useRouteParam';

/** Stores one file for a client: among his documents, or as the quotation of one of his requests. */
export function AdminUploadClientDocumentScreen() {
  const target = {
    uid: useRecordId('uid'),
    requestId: useRecordId('requestId'),
    projectId: useRecordId('projectId'),
    category: useRouteParam('category'),
  };
  const { data, fresh } = useLoad(['upload-context', target], () => loadUploadContext(target));
  // The form is filled only once, so it waits for fresh data and doesn't use those of an earlier visit.
  if (!data || !fresh) return <LoadingPage text="Loading..." />;
  return <UploadForm key={Object.values(target).join()} target={target} context={data} />;
}
