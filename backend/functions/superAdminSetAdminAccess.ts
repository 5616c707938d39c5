import { readId, requireAdminTarget, requirePerson, requireSuperAdmin } from '@/backend/functions/protection';
import { CallError, type ServerFunction } from '@/backend/functions/types';
import { serverTime } from '@/backend/records';
import { normalizeAdminPermissions } from '@/company/access/adminPermissions';

/** Whether the administrator is suspended stays as it is. */
export const superAdminSetAdminAccess: ServerFunction = async (input, context) => {
  const { records } = context;
  const actor = requireSuperAdmin(context);
  const { tier } = input;
  if (tier !== 'standard' && tier !== 'super_admin') {
    throw new CallError('invalid-argument', 'Choose Standard Admin or Super Admin.');
  }
  // One's own access can be saved too, as long as it stays what it is.
  const isOwn = readId(input.targetUid) === actor.uid && tier === 'super_admin';
  const { id } = isOwn
    ? requirePerson(records, actor.uid)
    : requireAdminTarget(records, actor, input.targetUid);
  await records.commit([
    {
      set: `admin_access/${id}`,
      merge: true,
      data: {
        tier,
        permissions: normalizeAdminPermissions(input.permissions),
        updatedBy: actor.uid,
        updatedAt: serverTime,
      },
    },
    // Without this a Super Admin whose access record is gone one day would be one again.
    { update: `users/${id}`, data: { adminTier: tier, updatedAt: serverTime } },
  ]);
};
