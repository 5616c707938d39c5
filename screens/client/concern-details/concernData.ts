import type { CompanyScope } from '@/company/companyScope';
import { readOwnRecord } from '@/screens/client/shared/company/ownRecord';
import { type Answerer, readAnswerers } from '@/services/work/concerns/answerers';
import {
  type ClientConcern,
  isOpenForReplies,
  normalizeConcern,
} from '@/services/work/concerns/concernRecord';
import type { AdminTone } from '@/ui/theme/tones';
import { readClientDate } from '@/values/shownDates';
import { toStatusWords } from '@/values/statusWords';
import { normalizeWord } from '@/values/text';

export interface OwnConcern extends ClientConcern {
  /** Who can reply to it; of a concern that takes no replies nobody. */
  answerers: Answerer[];
}

export async function loadOwnConcern(id: string, scope: CompanyScope): Promise<OwnConcern> {
  const row = await readOwnRecord(`client_concerns/${id}`, scope, {
    missing: 'This concern could not be found.',
    foreign: 'You do not have permission to view this concern.',
  });
  // Older records hold a day as text here, which must not shift with the time zone.
  const times = {
    createdAt: readClientDate(row.createdAt),
    lastUpdatedAt: readClientDate(row.lastUpdatedAt),
  };
  const answerers = isOpenForReplies(row) ? await readAnswerers(row, scope) : [];
  return { ...normalizeConcern(row), ...times, answerers };
}

/** Labels for clients. Administrators see different words for the same. */
export function getStatusMeta(status: string): { label: string; tone: AdminTone } {
  const word = normalizeWord(status);
  if (['resolved', 'closed'].includes(word)) return { label: toStatusWords(word), tone: 'success' };
  if (['under_review', 'in_review', 'reviewing'].includes(word))
    return { label: 'Under Review', tone: 'warning' };
  return { label: toStatusWords(status) || 'Open', tone: 'brand' };
}
