import { belongsToSameCompany, type CompanyScope } from '@/company/companyScope';
import { isDenied } from '@/records/errors';
import type { StoredAt } from '@/records/places';
import { readRecord } from '@/records/reads';
import type { WithId } from '@/records/storedRecords';

/** Thrown when the member can't see the record, and a retry won't change that. */
export class RecordUnavailableError extends Error {}

/**
 * Reads one record of the member's company. If the record has been deleted, throws instead of returning null. This way, an open
 * page keeps showing the data that it has already loaded.
 */
export async function readOwnRecord<
  const Path extends `${'client_concerns' | 'project_schedules'}/${string}`,
>(
  path: Path,
  { companyId, uid }: CompanyScope,
  sentences: { missing: string; foreign: string },
): Promise<WithId<StoredAt<Path>>> {
  const row = await readRecord(path).catch((error: unknown) => {
    throw isDenied(error) ? new RecordUnavailableError(sentences.foreign) : error;
  });
  if (!row) throw new RecordUnavailableError(sentences.missing);
  if (!belongsToSameCompany(row, companyId, uid)) throw new RecordUnavailableError(sentences.foreign);
  return row;
}

/** Returns the message for the user if the load failed with a `RecordUnavailableError`, otherwise null. */
export function getUnavailableMessage({ error }: { error: Error | null }): string | null {
  return error instanceof RecordUnavailableError ? error.message : null;
}
