import { isDeepStrictEqual } from 'node:util';
import { marksPurchaseOrder, mayBill } from '@/backend/access/billing';
import { isAdmin, isOwnRecord } from '@/backend/access/callers';
import type { RecordRuleTable } from '@/backend/access/rules';

export const PROJECT_RULES: RecordRuleTable = {
  // Clients list their projects through a server function, which leaves out what they may not see.
  'projects/{projectId}': {
    get: (context, project) => isAdmin(context) || (project !== null && isOwnRecord(context, project.data)),
    list: isAdmin,
    create: isAdmin,
    update: (context, next, previous) =>
      isAdmin(context)
        ? mayBill(context) || isDeepStrictEqual(next.billing, previous.billing)
        : marksPurchaseOrder(context, next, previous),
  },
};
