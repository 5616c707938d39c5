import { readOwnRecord } from '@/screens/client/shared/company/ownRecord';
import { type ClientConcern, normalizeConcern } from '@/services/work/concerns/concernRecord';
import type { CompanyScope } from '@/session/types';
import type { AdminTone } from '@/ui/admin/adminTones';
import { readClientDate } from '@/values/shownDates';
import { toStatusWords } from '@/values/statusWords';
import { normalizeWord } from '@/values/text';

export async function loadOwnConcern(id: string, scope: CompanyScope): Promise<ClientConcern> {
  const row = await readOwnRecord(`client_concerns/${id}`, scope, {
    missing: 'This concern could not be found.',
    foreign: 'You do not have permission to view this concern.',
  });
  // Older records hold a day as text here, which must not shift with the time zone.
  const times = {
    createdAt: readClientDate(row.createdAt),
    lastUpdatedAt: readClientDate(row.lastUpdatedAt),
  };
  return { ...normalizeConcern(row), ...times };
}

/** Labels for clients. Administrators see different words for the same. */
export function getStatusMeta(status: string): { label: string; tone: AdminTone } {
  const word = normalizeWord(status);
  if (['resolved', 'closed'].includes(word)) return { label: toStatusWords(word), tone: 'success' };
  if (['under_review', 'in_review', 'reviewing'].includes(word))
    return { label: 'Under Review', tone: 'warning' };
  return { label: toStatusWords(status) || 'Open', tone: 'brand' };
}
