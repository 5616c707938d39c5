import { adminMay } from '@/backend/access/administrators';
import type { RecordRuleTable } from '@/backend/access/rules';

export const MESSAGE_RULES: RecordRuleTable = {
  'client_admin_messages/{id}': {
    get: adminMay.clientMessages.get,
    list: adminMay.clientMessages.list,
  },
};
