import { type AdminRights, findAdminRights, findPerson, type Person } from '@/backend/access/callers';
import { type CallContext, CallError } from '@/backend/functions/types';
import { type Fields, type RecordChange, type RecordReader, serverTime } from '@/backend/records';
import { ADMIN_PERMISSION_KEYS, type AdminPermissionKey } from '@/company/access/adminPermissionKeys';
import { ALL_ADMIN_PERMISSIONS, normalizeAdminPermissions } from '@/company/access/adminPermissions';
import { normalizeText } from '@/values/text';
import { normalizeUserRole, type UserRole } from '@/values/userRole';

// Whoever changes other people's accounts passes through here. Callers store their changes in the same step in which
// they have checked them, without a pause between: two changes side by side could together lock everybody out.

/** An administrator who calls a function. */
export interface Actor {
  uid: string;
  rights: AdminRights;
}

/** The caller, when he is an active administrator who holds the permission. */
export function requireAdmin(context: CallContext, permission?: AdminPermissionKey): Actor {
  const { uid } = context.caller;
  const rights = findAdminRights(context.records, uid);
  if (!rights?.isActive) throw new CallError('permission-denied', 'Only administrators can do this.');
  if (permission && !rights.permissions[permission]) {
    throw new CallError(
      'permission-denied',
      'Your administrator profile does not have permission to do this.',
    );
  }
  return { uid, rights };
}

export function requireSuperAdmin(context: CallContext): Actor {
  const actor = requireAdmin(context);
  if (!actor.rights.isSuperAdmin) throw new CallError('permission-denied', 'Only a Super Admin can do this.');
  return actor;
}

/** The account to be changed or deleted: never one's own, nor that of an administrator who holds more. */
export function requireTarget(records: RecordReader, actor: Actor, targetUid: unknown): Person {
  const person = requirePerson(records, targetUid);
  if (person.id === actor.uid) {
    throw new CallError('permission-denied', 'You cannot do this to your own account.');
  }
  const rights = findAdminRights(records, person.id);
  if (rights && !actor.rights.isSuperAdmin && holdsMore(rights, actor.rights)) {
    throw new CallError(
      'permission-denied',
      'This administrator has more access than you. Only a Super Admin can change the account.',
    );
  }
  return person;
}

export function requireAdminTarget(records: RecordReader, actor: Actor, targetUid: unknown): Person {
  const person = requireTarget(records, actor, targetUid);
  if (person.role !== 'admin') {
    throw new CallError('failed-precondition', 'This account is not an administrator.');
  }
  return person;
}

export function requirePerson(records: RecordReader, uid: unknown): Person {
  const person = findPerson(records, readId(uid));
  if (!person) throw new CallError('not-found', 'This account could not be found.');
  return person;
}

export function requireRole(value: unknown): UserRole {
  const role = normalizeUserRole(value);
  if (!role) throw new CallError('invalid-argument', 'Choose a role for the account.');
  return role;
}

/** What is stored when somebody becomes an administrator or is one no longer. */
export interface AdminStep {
  profile: Fields;
  changes: RecordChange[];
}

/** What somebody could do when he was an administrator. No rule grants it to anybody: only the two steps below read it. */
const formerAccessOf = (uid: string) => `former_admin_access/${uid}`;

/**
 * Without an access record he would hold every permission: he gets those of the administrator who makes him one. Who was
 * one before has his own again, but none that this administrator couldn't give him.
 */
export function becomeAdmin(
  records: RecordReader,
  actor: Actor,
  { uid, isActive }: { uid: string; isActive: boolean },
): AdminStep {
  const former = records.get(formerAccessOf(uid));
  const own = former ? normalizeAdminPermissions(former.data.permissions) : ALL_ADMIN_PERMISSIONS;
  const permissions = ADMIN_PERMISSION_KEYS.map((key) => [key, own[key] && actor.rights.permissions[key]]);
  return {
    profile: { adminTier: 'standard' },
    changes: [
      {
        set: `admin_access/${uid}`,
        data: {
          tier: 'standard',
          permissions: Object.fromEntries(permissions) as Fields,
          // Suspended ones can't sign in, whatever their role.
          isActive,
          updatedBy: actor.uid,
          createdAt: serverTime,
          updatedAt: serverTime,
        },
      },
    ],
  };
}

export function leaveAdmin(records: RecordReader, uid: string): AdminStep {
  const permissions = findAdminRights(records, uid)?.permissions;
  return {
    profile: { adminTier: null },
    changes: [
      { set: formerAccessOf(uid), data: { permissions, updatedAt: serverTime } },
      { delete: `admin_access/${uid}` },
    ],
  };
}

/** Nothing of it may be left when the account is deleted. */
export function forgetAdmin(uid: string): RecordChange[] {
  return [{ delete: `admin_access/${uid}` }, { delete: formerAccessOf(uid) }];
}

/** Somebody has to be left who can give access to others. */
export function isLastSuperAdmin(
  { records, accounts }: Pick<CallContext, 'records' | 'accounts'>,
  uid: string,
) {
  const superAdmins = records.list('users', { role: 'admin' }).filter(({ id }) => {
    const rights = findAdminRights(records, id);
    return rights?.isSuperAdmin && rights.isActive && accounts.get(id)?.disabled === false;
  });
  return superAdmins.length === 1 && superAdmins[0]?.id === uid;
}

/** An id that is sent ends up in a record's path: one with a slash in it counts as missing. */
export function readId(value: unknown): string {
  const id = normalizeText(value);
  return id.includes('/') ? '' : id;
}

function holdsMore(one: AdminRights, other: AdminRights) {
  return (
    one.isSuperAdmin || ADMIN_PERMISSION_KEYS.some((key) => one.permissions[key] && !other.permissions[key])
  );
}
