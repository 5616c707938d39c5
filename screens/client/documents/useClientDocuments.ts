import { followCompanyRows } from '@/company/companyRows';
import { subscribeCompanyScopedRecentCollection } from '@/company/companySubscriptions';
import { useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';
import { listClientDocuments } from '@/screens/client/shared/documents/clientDocumentList';

/** Loads all of the company's files before the list appears. Otherwise the list could move just as the user taps a file. */
export function useClientDocuments() {
  return useCompanyLoad(['client-documents'], ({ scope, profile }) => listClientDocuments(scope, profile), {
    live: (scope, reload, onError) => [
      // Reloads all the data every 30 seconds, because clients can't subscribe to documents, requests or projects.
      subscribeCompanyScopedRecentCollection('client_documents', scope, reload),
      followCompanyRows('project_schedules', scope, reload, onError),
    ],
    waitWhileCovered: true,
  });
}
