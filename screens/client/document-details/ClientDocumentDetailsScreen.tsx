import { DocumentDetails } from '@/screens/client/document-details/DocumentDetails';
import { buildDirectItem, type DirectLink } from '@/screens/client/document-details/documentDetailsData';
import { useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';
import { getClientDocumentById } from '@/screens/client/shared/documents/clientDocumentList';
import { canOpenCommercialQuotationFiles } from '@/session/access/commercialAccess';
import { openTab } from '@/shell/openTab';
import { LoadView } from '@/ui/loading/LoadView';
import { NotFound } from '@/ui/loading/NotFound';
import { useLoadFailure } from '@/ui/loading/useLoadFailure';
import { useRecordId, useRouteParam } from '@/ui/navigation/useRouteParam';
import { Screen } from '@/ui/Screen';

const FILES = '/(client)/(tabs)/documents';

/** One file, looked up by its id or described by the address itself. */
export function ClientDocumentDetailsScreen() {
  const link = useDirectLink();
  const mode = useRouteParam('mode');
  const isDirect = mode === 'direct' && link.url !== '';
  const lookup = useCompanyLoad(
    ['client-document', link.id, mode],
    ({ scope, profile }) => getClientDocumentById(scope, profile, link.id, mode),
    { enabled: !isDirect && link.id !== '', reloadOnFocus: true },
  );
  useLoadFailure(lookup, 'Load client document detail error:');
  const isCommercial = canOpenCommercialQuotationFiles(lookup.viewer.profile);

  // A broadcast that wasn't saved as a document can only be reached by the link in its notice.
  const missing =
    mode === 'broadcast' && link.url ? (
      <DocumentDetails
        document={buildDirectItem({ ...link, category: 'broadcast' })}
        isCommercial={isCommercial}
      />
    ) : (
      <NotFound
        title="Document not found"
        text="This file may have moved or is no longer available in your workspace."
        wayOut={{ label: 'Back to Files & Reports', onPress: () => openTab(FILES) }}
      />
    );

  return (
    <Screen eyebrow="Tavrel" title="Document Details" back={FILES}>
      {isDirect ? (
        <DocumentDetails document={buildDirectItem(link)} isCommercial={isCommercial} />
      ) : (
        <LoadView
          load={lookup}
          waiting="Loading document details..."
          failedTitle="This document couldn't be loaded"
          missing={missing}
        >
          {(document) => <DocumentDetails document={document} isCommercial={isCommercial} />}
        </LoadView>
      )}
    </Screen>
  );
}

function useDirectLink(): DirectLink {
  return {
    id: useRecordId('id'),
    title: useRouteParam('directTitle'),
    description: useRouteParam('directDescription'),
    url: useRouteParam('directUrl'),
    category: useRouteParam('directCategory'),
    context: useRouteParam('directContext'),
  };
}
