import { belongsToSameCompany } from '@/session/company/companyScope';
import { codeOf } from '@/session/errors';
import type { StoredAt } from '@/session/places';
import { readRecord } from '@/session/reads';
import type { WithId } from '@/session/storedRecords';
import type { CompanyScope } from '@/session/types';

/** A record isn't there for this member, and another try won't change that. */
export class RecordUnavailableError extends Error {}

/**
 * One record of the member's company. It throws the given sentence also for one that is gone, where other loads answer
 * null: a page that shows the record keeps it then.
 */
export async function readOwnRecord<
  const Path extends `${'client_concerns' | 'project_schedules'}/${string}`,
>(
  path: Path,
  { companyId, uid }: CompanyScope,
  refusals: { missing: string; foreign: string },
): Promise<WithId<StoredAt<Path>>> {
  const row = await readRecord(path).catch((error: unknown) => {
    throw codeOf(error) === 'permission-denied' ? new RecordUnavailableError(refusals.foreign) : error;
  });
  if (!row) throw new RecordUnavailableError(refusals.missing);
  if (!belongsToSameCompany(row, companyId, uid)) throw new RecordUnavailableError(refusals.foreign);
  return row;
}

/** That sentence, when it is why a load has failed. */
export function findRefusal({ error }: { error: Error | null }): string | null {
  return error instanceof RecordUnavailableError ? error.message : null;
}
