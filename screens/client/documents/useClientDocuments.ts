import { followCompanyRows } from '@/company/companyRows';
import { subscribeCompanyScopedRecentCollection } from '@/company/companySignals';
import { useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';
import { listClientDocuments } from '@/screens/client/shared/documents/clientDocumentList';

/** The company's files. They come all at once: a file that arrived later would push the others from under a finger. */
export function useClientDocuments() {
  return useCompanyLoad(['client-documents'], ({ scope, profile }) => listClientDocuments(scope, profile), {
    live: (scope, reload, onError) => [
      // Its timer also brings new requests and projects.
      subscribeCompanyScopedRecentCollection('client_documents', scope, reload),
      followCompanyRows('project_schedules', scope, reload, onError),
    ],
    waitWhileCovered: true,
  });
}
