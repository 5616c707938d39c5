import type { RecordChange, RecordReader } from '@/backend/records';
import { normalizeText } from '@/values/text';

const WORK = ['project_requests', 'projects', 'project_schedules', 'client_documents'];

/**
 * Adds the company's id to the records that a leaving user shares with the company. The oldest records only contain the user's id,
 * so the company would otherwise lose them.
 */
export function buildRecordHandover(records: RecordReader, companyId: string, uid: string): RecordChange[] {
  return [
    ...WORK.flatMap((name) => records.list(name, { clientId: uid })),
    ...records.list(`users/${uid}/client_documents`),
  ]
    .filter(({ data }) => {
      const stored = normalizeText(data.companyId);
      return stored !== companyId && (stored === '' || stored === uid);
    })
    .map(({ path }) => ({ update: path, data: { companyId } }));
}
