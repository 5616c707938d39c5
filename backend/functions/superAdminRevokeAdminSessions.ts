import { requireAdminTarget, requireSuperAdmin } from '@/backend/functions/protection';
import type { ServerFunction } from '@/backend/functions/types';

export const superAdminRevokeAdminSessions: ServerFunction = async (input, context) => {
  const actor = requireSuperAdmin(context);
  const { id } = requireAdminTarget(context.records, actor, input.targetUid);
  await context.accounts.endSessions(id);
};
