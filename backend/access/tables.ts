import { ATTENDANCE_RULES } from '@/backend/access/attendance';
import { AUDIT_RULES } from '@/backend/access/audit';
import { BILLING_FILE_RULES, BILLING_RULES } from '@/backend/access/billing';
import { CLIENT_DOCUMENT_RULES } from '@/backend/access/clientDocuments';
import { COMPANY_RULES } from '@/backend/access/companies';
import { CONCERN_RULES } from '@/backend/access/concerns';
import { UPLOAD_RULES } from '@/backend/access/files';
import { MESSAGE_RULES } from '@/backend/access/messages';
import { NOTICE_RULES } from '@/backend/access/notices';
import { PEOPLE_RULES } from '@/backend/access/people';
import { PROJECT_RULES } from '@/backend/access/projects';
import { REQUEST_RULES } from '@/backend/access/requests';
import type { FileRuleTable } from '@/backend/access/rules';
import { withServerTimes } from '@/backend/access/serverTime';
import { STAFF_TEAM_RULES } from '@/backend/access/staffTeams';
import { STAFF_THREAD_RULES } from '@/backend/access/staffThreads';
import { WORK_FILE_RULES, WORK_RULES } from '@/backend/access/work';

/**
 * Every rule of the backend, one table for each subject. What no pattern here matches is refused. `whoCan` of
 * `tests/people.ts` tries a rule as every kind of person.
 */
export const RECORD_RULES = withServerTimes({
  ...PEOPLE_RULES,
  ...COMPANY_RULES,
  ...AUDIT_RULES,
  ...NOTICE_RULES,
  ...REQUEST_RULES,
  ...PROJECT_RULES,
  ...BILLING_RULES,
  ...CLIENT_DOCUMENT_RULES,
  ...WORK_RULES,
  ...CONCERN_RULES,
  ...MESSAGE_RULES,
  ...ATTENDANCE_RULES,
  ...STAFF_THREAD_RULES,
  ...STAFF_TEAM_RULES,
});

export const FILE_RULES: FileRuleTable = {
  ...UPLOAD_RULES,
  ...BILLING_FILE_RULES,
  ...WORK_FILE_RULES,
};
