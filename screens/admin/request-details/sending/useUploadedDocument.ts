import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import type { Workspace } from '@/screens/admin/request-details/state/useWorkspace';
import { withStep } from '@/services/commercial/requests/withStep';
import { useRouteParam } from '@/ui/navigation/useRouteParam';

/**
 * After the user has uploaded a quotation file, reloads the page and shows a notice about the file. Removes `quotationFlow` from
 * the URL, so that the notice appears only once.
 */
export function useUploadedDocument(workspace: Workspace) {
  const hasUploaded = useRouteParam('quotationFlow') === 'uploaded';
  const navigation = useNavigation<{ setParams: (params: object) => void }>();

  const show = useEffectEvent(async () => {
    navigation.setParams({ quotationFlow: undefined });
    await workspace.reload();
    const message = withStep(
      workspace,
      'The quotation document was updated.',
      'Review the commercial details below, then send or resend it to the client.',
    );
    workspace.setNotice({ tone: 'success', title: 'Document updated', message });
  });
  useEffect(() => {
    if (hasUploaded) void show();
  }, [hasUploaded]);
}
