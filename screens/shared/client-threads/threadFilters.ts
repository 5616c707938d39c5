import type {
  ClientAdminMessage,
  ThreadSide,
} from '@/services/communication/clientThreads/clientThreadRecord';
import { matchesSearch } from '@/values/search';

export const THREAD_FILTERS = [
  { value: 'open', label: 'Open' },
  { value: 'resolved', label: 'Resolved' },
  { value: 'all', label: 'All' },
] as const;

/** The filter and the search text above a list of threads. */
export interface ThreadChoice {
  filter: (typeof THREAD_FILTERS)[number]['value'];
  search: string;
}

export const OPEN_THREADS: ThreadChoice = { filter: 'open', search: '' };

/** Administrators can also search by the client's name and e-mail address. */
export function filterThreads(
  threads: readonly ClientAdminMessage[],
  { filter, search }: ThreadChoice,
  side: ThreadSide,
): ClientAdminMessage[] {
  return threads.filter(({ subject, message, lastMessagePreview, clientName, clientEmail, status }) => {
    const sender = side === 'admin' ? [clientName, clientEmail] : [];
    return (
      (filter === 'all' || (filter === 'resolved') === (status === 'resolved')) &&
      matchesSearch(search, subject, message, lastMessagePreview, ...sender, status)
    );
  });
}
