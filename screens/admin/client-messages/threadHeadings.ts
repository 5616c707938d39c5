import { isActiveMember } from '@/company/access/commercialAccess';
import { getVisibleClientDirectory } from '@/company/managedAccounts';
import type { ClientAdminMessage } from '@/services/communication/clientThreads/clientThreadRecord';
import { useLoad } from '@/ui/loading/useLoad';

export function getSubject({ subject }: ClientAdminMessage): string {
  return subject || 'Client message';
}

/** Names the sender of a thread: his company, with his own address for as long as he is there to read what is sent to it. */
export function useSenderNames(): (thread: ClientAdminMessage) => string {
  const { data: present } = useLoad(['client-thread-senders'], loadPresentClients);
  return ({ clientId, clientName, clientEmail }) =>
    [clientName || 'Client', (!present || present.has(clientId)) && clientEmail].filter(Boolean).join(' - ');
}

async function loadPresentClients(): Promise<ReadonlySet<string>> {
  const { clients } = await getVisibleClientDirectory();
  return new Set(clients.filter(isActiveMember).map(({ uid }) => uid));
}
