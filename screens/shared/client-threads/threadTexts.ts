import type { ClientAdminMessage } from '@/services/work/messages/clientThreadRecord';
import { formatWhen } from '@/values/deviceTimes';

export function getThreadPreview({ lastMessagePreview, message }: ClientAdminMessage): string {
  return lastMessagePreview || message || 'Open this message.';
}

export function getThreadTime({ updatedAt, createdAt }: ClientAdminMessage): string {
  return formatWhen(updatedAt ?? createdAt) || 'No date';
}
