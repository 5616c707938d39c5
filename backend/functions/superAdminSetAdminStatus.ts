import { requireAdminTarget, requireSuperAdmin } from '@/backend/functions/protection';
import { CallError, type ServerFunction } from '@/backend/functions/types';
import { serverTime } from '@/backend/records';

/** Suspends an administrator, which ends his sign-ins everywhere, or lets him in again. */
export const superAdminSetAdminStatus: ServerFunction = async (input, context) => {
  const { records, accounts } = context;
  const actor = requireSuperAdmin(context);
  const { enabled: isActive } = input;
  if (typeof isActive !== 'boolean') {
    throw new CallError('invalid-argument', 'Choose whether the administrator is active.');
  }
  const { id } = requireAdminTarget(records, actor, input.targetUid);
  const data = { isActive, updatedAt: serverTime };
  const access = records.get(`admin_access/${id}`);
  await Promise.all([
    // First: his open pages hear of the change, and must find then that their session has ended.
    accounts.setDisabled(id, !isActive),
    records.commit([
      { update: `users/${id}`, data },
      // A record made just for this would take away the permissions that an administrator without one holds.
      ...(access ? [{ update: access.path, data }] : []),
    ]),
  ]);
};
