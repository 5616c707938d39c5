import type { CompanyScope } from '@/company/companyScope';
import { readRecord } from '@/records/reads';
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
  /** The activity that it is about. Empty once that has been deleted: the concern stays. */
  openTaskId: string;
}

export async function loadOwnConcern(id: string, scope: CompanyScope): Promise<OwnConcern> {
  const row = await readOwnRecord(`client_concerns/${id}`, scope, {
    missing: 'This issue could not be found.',
    foreign: 'You do not have permission to view this issue.',
  });
  // Older records hold a day as text here, which must not shift with the time zone.
  const times = {
    createdAt: readClientDate(row.createdAt),
    lastUpdatedAt: readClientDate(row.lastUpdatedAt),
  };
  const concern = normalizeConcern(row);
  const [answerers, isGone] = await Promise.all([
    isOpenForReplies(row) ? readAnswerers(row, scope) : [],
    concern.taskId ? isDeleted(concern.taskId) : false,
  ]);
  return { ...concern, ...times, answerers, openTaskId: isGone ? '' : concern.taskId };
}

/** While it can't be read, its own page says so. */
function isDeleted(taskId: string): Promise<boolean> {
  return readRecord(`project_schedules/${taskId}`).then(
    (task) => task === null,
    () => false,
  );
}

/** Labels for clients. Administrators see different words for the same. */
export function getStatusMeta(status: string): { label: string; tone: AdminTone } {
  const word = normalizeWord(status);
  if (['resolved', 'closed'].includes(word)) return { label: toStatusWords(word), tone: 'success' };
  if (['under_review', 'in_review', 'reviewing'].includes(word))
    return { label: 'Under Review', tone: 'warning' };
  return { label: toStatusWords(status) || 'Open', tone: 'brand' };
}
