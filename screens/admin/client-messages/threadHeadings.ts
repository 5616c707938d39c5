import { isActiveMember } from '@/company/access/commercialAccess';
import { getVisibleClientDirectory } from '@/company/managedAccounts';
import type { ClientAdminMessage } from '@/services/communication/clientThreads/clientThreadRecord';
import { useAdminAccess } from '@/session/AdminAccessProvider';
import { useLoad } from '@/ui/loading/useLoad';

export function getSubject({ subject }: ClientAdminMessage): string {
  return subject || 'Client message';
}

/**
 * Returns a function that names the client of a thread, such as "Acme - ann@acme.example". The e-mail address is left out if the
 * client is no longer an active member, or if the administrator isn't allowed to see it.
 */
export function useSenderNames(): (thread: ClientAdminMessage) => string {
  const withContacts = useAdminAccess().hasPermission('clients_contacts');
  const { data: addresses } = useLoad(['client-thread-senders', withContacts], loadAddresses);
  return ({ clientId, clientName }) =>
    [clientName || 'Client', addresses?.get(clientId)].filter(Boolean).join(' - ');
}

async function loadAddresses(): Promise<ReadonlyMap<string, string>> {
  const { clients } = await getVisibleClientDirectory();
  return new Map(clients.filter(isActiveMember).map(({ uid, email }) => [uid, email]));
}
