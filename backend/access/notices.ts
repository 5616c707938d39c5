import { findClient, isAdmin, isOwnRecord, isStaff } from '@/backend/access/callers';
import type { RecordRuleTable } from '@/backend/access/rules';

export const NOTICE_RULES: RecordRuleTable = {
  // One inbox for all administrators.
  'admin_notifications/{id}': {
    create: (context, next) =>
      next.read === false &&
      (isAdmin(context) || isStaff(context) || (findClient(context) !== null && isOwnRecord(context, next))),
  },
};
