import type { ClientAdminMessage } from '@/services/communication/clientThreads/clientThreadRecord';

export function getSubject({ subject }: ClientAdminMessage): string {
  return subject || 'Client message';
}

export function getSender({ clientName, clientEmail }: ClientAdminMessage): string {
  return [clientName || 'Client', clientEmail].filter(Boolean).join(' - ');
}
