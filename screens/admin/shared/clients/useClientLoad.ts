import { useAdminAccess } from '@/session/AdminAccessProvider';
import { useLoad } from '@/ui/loading/useLoad';
import { useLoadFailure } from '@/ui/loading/useLoadFailure';
import { useRecordId } from '@/ui/navigation/useRouteParam';

/** Where "Back" leads if a client's page was opened through a link. */
export const CLIENT_DIRECTORY = '/(admin)/(tabs)/clients';

/**
 * Loads the data for a page about the client in the URL. If `load` returns null, the page shows `ClientNotFound`. `logContext` is
 * the prefix for logged failures.
 */
export function useClientLoad<Data>(
  page: string,
  load: (uid: string, withContacts: boolean) => Promise<Data | null>,
  logContext: string,
) {
  const uid = useRecordId('uid');
  const withContacts = useAdminAccess().hasPermission('clients_contacts');
  const loaded = useLoad([page, uid, withContacts], () => load(uid, withContacts), {
    // The user may have changed the client's data on a page that was opened from this one.
    reloadOnReturn: true,
  });
  useLoadFailure(loaded, logContext);
  return { uid, load: loaded };
}
