import { changesOnly, isAdmin, isAdminFor } from '@/backend/access/callers';
import type { RecordRuleTable, RuleContext } from '@/backend/access/rules';

/** Whoever sends quotations, reports and other files to clients: each of these permissions opens a screen for it. */
export function mayIssueFiles(context: RuleContext): boolean {
  return isAdminFor(context, 'clients_manage', 'requests_manage', 'projects_manage', 'documents_manage');
}

// Clients read their documents through a server function, which leaves out internal ones, and quotations where a member
// has restricted access.
export const DOCUMENT_RULES: RecordRuleTable = {
  'client_documents/{id}': {
    get: isAdmin,
    list: isAdmin,
    create: mayIssueFiles,
    delete: mayIssueFiles,
  },

  'users/{uid}/client_documents/{id}': {
    get: isAdmin,
    list: isAdmin,
    create: mayIssueFiles,
    update: (context, next, previous) =>
      mayIssueFiles(context) && changesOnly(next, previous, ['status', 'sentAt', 'updatedAt']),
    delete: mayIssueFiles,
  },
};
