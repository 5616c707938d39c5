import { useAdminAccess } from '@/session/AdminAccessProvider';
import { useLoad } from '@/ui/loading/useLoad';
import { useLoadFailure } from '@/ui/loading/useLoadFailure';
import { useRecordId } from '@/ui/navigation/useRouteParam';

/** Where back leads from a page about one client that was opened by a link. */
export const CLIENT_DIRECTORY = '/(admin)/(tabs)/clients';

/**
 * The data of a page about the client whom the address names: `load` returns null when there is none, and the page shows
 * `ClientNotFound`. Its failures are logged after `logContext`.
 */
export function useClientLoad<Data>(
  page: string,
  load: (uid: string, withContacts: boolean) => Promise<Data | null>,
  logContext: string,
) {
  const uid = useRecordId('uid');
  const withContacts = useAdminAccess().hasPermission('clients_contacts');
  const loaded = useLoad([page, uid, withContacts], () => load(uid, withContacts), {
    // The pages that are opened from here change this data.
    reloadOnReturn: true,
  });
  useLoadFailure(loaded, logContext);
  return { uid, load: loaded };
}
