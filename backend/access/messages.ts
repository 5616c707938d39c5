import { isAdmin } from '@/backend/access/callers';
import type { RecordRuleTable } from '@/backend/access/rules';

export const MESSAGE_RULES: RecordRuleTable = {
  'client_admin_messages/{id}': {
    get: isAdmin,
    list: isAdmin,
  },
  'staff_messages/{id}': {
    get: isAdmin,
    list: isAdmin,
  },
};
