import { isActiveMember } from '@/company/access/commercialAccess';
import { getVisibleClientDirectory } from '@/company/managedAccounts';
import type { ClientAdminMessage } from '@/services/communication/clientThreads/clientThreadRecord';
import { useAdminAccess } from '@/session/AdminAccessProvider';
import { useLoad } from '@/ui/loading/useLoad';

export function getSubject({ subject }: ClientAdminMessage): string {
  return subject || 'Client message';
}

/**
 * Names the sender of a thread: his company, with his own address for as long as he is there to read what is sent to it. The
 * directory tells addresses only to administrators who may see them.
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
