import { canOpenCommercialQuotationFiles } from '@/company/access/commercialAccess';
import { DocumentDetails } from '@/screens/client/document-details/DocumentDetails';
import { loadDocument } from '@/screens/client/document-details/documentDetailsData';
import { useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';
import { openTab } from '@/shell/openTab';
import { LoadView } from '@/ui/loading/LoadView';
import { NotFound } from '@/ui/loading/NotFound';
import { useLoadFailure } from '@/ui/loading/useLoadFailure';
import { useRecordId, useRouteParam } from '@/ui/navigation/useRouteParam';
import { Screen } from '@/ui/Screen';

const FILES = '/(client)/(tabs)/documents';

/** The details page of a file, whatever kind of record the file belongs to. */
export function ClientDocumentDetailsScreen() {
  const link = { id: useRecordId('id'), mode: useRouteParam('mode'), projectId: useRecordId('projectId') };
  const load = useCompanyLoad(['client-document', link], (viewer) => loadDocument(link, viewer), {
    enabled: link.id !== '',
    reloadOnFocus: true,
  });
  useLoadFailure(load, 'Load client document detail error:');
  return (
    <Screen eyebrow="Tavrel" title="Document Details" back={FILES} wide>
      <LoadView
        load={load}
        waiting="Loading document details..."
        failedTitle="This document couldn't be loaded"
        missing={
          <NotFound
            title="Document not found"
            text="This file may have moved or is no longer available in your workspace."
            button={{ label: 'Back to Files & Reports', onPress: () => openTab(FILES) }}
          />
        }
      >
        {(document) => (
          <DocumentDetails
            document={document}
            isCommercial={canOpenCommercialQuotationFiles(load.viewer.profile)}
          />
        )}
      </LoadView>
    </Screen>
  );
}
