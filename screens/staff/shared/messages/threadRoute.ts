import type { StaffThreadGroup } from '@/services/staff/threads/threadRecord';

/** The parameters of a thread's address: the copy to open, and the others. */
export function toThreadParams({ id, relatedIds }: Pick<StaffThreadGroup, 'id' | 'relatedIds'>) {
  return { id, relatedIds: relatedIds.join(',') };
}

export function toThreadRoute(params: { id: string; relatedIds?: string }) {
  return { pathname: '/(staff)/messages/[id]', params } as const;
}
