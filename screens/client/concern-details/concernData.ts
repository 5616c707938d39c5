import {
  type ClientConcern,
  isRaisedByAdmin,
  normalizeConcern,
} from '@/services/work/concerns/concernRecord';
import { belongsToSameCompany } from '@/session/company/companyScope';
import { codeOf } from '@/session/errors';
import type { CollaborationAttachment } from '@/session/files/attachments';
import { readRecord } from '@/session/reads';
import type { CompanyScope } from '@/session/types';
import type { AdminTone } from '@/ui/admin/adminTones';
import { keepFirstOfEach } from '@/values/listOrder';
import { readClientDate } from '@/values/shownDates';
import { toStatusWords } from '@/values/statusWords';
import { normalizeWord } from '@/values/text';

/** The concern isn't there for this member, and another try won't change that. */
export class ConcernUnavailableError extends Error {}

const NOT_YOURS = 'You do not have permission to view this concern.';

/** Throws also for one that is gone, so that a page which shows it keeps it. */
export async function loadOwnConcern(id: string, { companyId, uid }: CompanyScope): Promise<ClientConcern> {
  const row = await readRecord(`client_concerns/${id}`).catch((error: unknown) => {
    throw codeOf(error) === 'permission-denied' ? new ConcernUnavailableError(NOT_YOURS) : error;
  });
  if (!row) throw new ConcernUnavailableError('This concern could not be found.');
  // Older records have a written day here, which must not shift with the time zone.
  const times = {
    createdAt: readClientDate(row.createdAt),
    lastUpdatedAt: readClientDate(row.lastUpdatedAt),
  };
  const concern = { ...normalizeConcern(row), ...times };
  if (!belongsToSameCompany(concern, companyId, uid)) throw new ConcernUnavailableError(NOT_YOURS);
  return concern;
}

/** The client's own table: administrators have other words for the same. */
export function getStatusMeta(status: string): { label: string; tone: AdminTone } {
  const word = normalizeWord(status);
  if (['resolved', 'closed'].includes(word)) return { label: toStatusWords(word), tone: 'success' };
  if (['under_review', 'in_review', 'reviewing'].includes(word))
    return { label: 'Under Review', tone: 'warning' };
  return { label: toStatusWords(status) || 'Open', tone: 'brand' };
}

/** All that one side has sent, each file once. */
export function getConcernAttachmentsForRole(
  concern: ClientConcern,
  role: 'admin' | 'client',
): CollaborationAttachment[] {
  const hasRaised = isRaisedByAdmin(concern) === (role === 'admin');
  const answers = concern.responseHistory.filter(({ authorRole }) => authorRole === role);
  const files = [...(hasRaised ? [concern] : []), ...answers].flatMap(({ attachments }) => attachments);
  return keepFirstOfEach(files, ({ storagePath }) => storagePath);
}
