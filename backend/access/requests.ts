import { findClient, isAdmin, isFullAccessMember, isOwnRecord } from '@/backend/access/callers';
import type { RecordRuleTable } from '@/backend/access/rules';

export const REQUEST_RULES: RecordRuleTable = {
  'project_requests/{requestId}': {
    // The record holds what was quoted.
    get: (context, request) =>
      isAdmin(context) ||
      (request !== null &&
        isOwnRecord(context, request.data) &&
        isFullAccessMember(context, findClient(context)?.companyId)),
    list: (context) => isAdmin(context),
    create: (context) => isAdmin(context),
    update: (context) => isAdmin(context),
    delete: (context) => isAdmin(context),
  },
};
