import { isDeepStrictEqual } from 'node:util';
import { adminMay } from '@/backend/access/administrators';
import { changesOnly } from '@/backend/access/fields';
import type { RecordRuleTable, RuleContext } from '@/backend/access/rules';
import { marksPurchaseOrder } from '@/backend/access/subjects/billing';
import type { Fields } from '@/backend/records';

export const PROJECT_RULES: RecordRuleTable = {
  // Projects contain amounts and internal notes. Clients read projects through a server function, which removes what they may not
  // see.
  'projects/{projectId}': {
    get: adminMay.projects.get,
    list: adminMay.projects.list,
    create: adminMay.projects.write,
    update: (context, next, previous) =>
      administers(context, next, previous) || marksPurchaseOrder(context, next, previous),
  },
};

/** Whether an administrator may make this change. The billing needs a different permission than the rest of the project. */
function administers(context: RuleContext, next: Fields, previous: Fields): boolean {
  const mayBill = adminMay.projects.bill(context);
  return adminMay.projects.write(context)
    ? mayBill || isDeepStrictEqual(next.billing, previous.billing)
    : mayBill && changesOnly(next, previous, { billing: 'map', updatedAt: 'time' });
}
