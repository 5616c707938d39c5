import type { StaffThreadGroup } from '@/services/staff/threads/threadRecord';

/** What the address of a thread says of its copies. */
export function toThreadParams({ id, relatedIds }: Pick<StaffThreadGroup, 'id' | 'relatedIds'>) {
  return { id, relatedIds: relatedIds.join(',') };
}

export function toThreadRoute(params: { id: string; relatedIds?: string }) {
  return { pathname: '/(staff)/messages/[id]', params } as const;
}
