import { isAdmin, isSelf } from '@/backend/access/callers';
import type { RecordRuleTable } from '@/backend/access/rules';

export const AUDIT_RULES: RecordRuleTable = {
  // Nobody changes or deletes what has been written down.
  'app_audit_events/{id}': {
    get: (context) => isAdmin(context, 'audit_view'),
    list: (context) => isAdmin(context, 'audit_view'),
    create: (context, next) => isSelf(context, next.actorUid),
  },
};
