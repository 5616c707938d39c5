import type { RecordChange, RecordReader } from '@/backend/records';
import { normalizeText } from '@/values/text';

const WORK = ['project_requests', 'projects', 'project_schedules', 'client_documents'];

/**
 * What the whole company sees stays with it when somebody goes. The oldest of it names only the person, and nobody would know
 * any more whose it is.
 */
export function leaveToCompany(records: RecordReader, companyId: string, uid: string): RecordChange[] {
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
