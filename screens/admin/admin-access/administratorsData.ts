import { query, where } from 'firebase/firestore';
import { ADMIN_PERMISSION_KEYS, type AdminPermissionSet } from '@/session/access/adminPermissionKeys';
import { ALL_ADMIN_PERMISSIONS, normalizeAdminPermissions } from '@/session/access/adminPermissions';
import { recordsIn } from '@/session/places';
import type { Row } from '@/session/storedRecords';
import type { AdminTier } from '@/session/types';
import { toSearchText } from '@/values/search';
import { firstText, normalizeText } from '@/values/text';

export const TIER_LABELS: Record<AdminTier, string> = {
  standard: 'Standard Admin',
  super_admin: 'Super Admin',
};

export interface Access {
  tier: AdminTier;
  permissions: AdminPermissionSet;
}

export interface Administrator extends Access {
  uid: string;
  /** Empty without a name and an address. */
  name: string;
  email: string;
  /** Neither his profile nor his access record says otherwise. */
  isActive: boolean;
  /** By his profile alone: only then is there something to reactivate. */
  isSuspended: boolean;
  searchText: string;
}

export interface Administrators {
  /** By name. */
  administrators: Administrator[];
  /** These two count access records, also those without a profile. */
  superAdminCount: number;
  restrictedCount: number;
}

export function listAdministratorQueries() {
  return {
    profiles: query(recordsIn('users'), where('role', '==', 'admin')),
    records: recordsIn('admin_access'),
  };
}

export function toAdministrators({
  profiles,
  records,
}: {
  profiles: Row<'users'>[];
  records: Row<'admin_access'>[];
}): Administrators {
  const recordOf = new Map(records.map((record) => [record.id, record]));
  const lacksSome = ({ permissions }: Row<'admin_access'>) =>
    Object.values(normalizeAdminPermissions(permissions)).includes(false);
  return {
    administrators: profiles
      .map((profile) => toAdministrator(profile, recordOf.get(profile.id)))
      .sort((one, other) => one.name.localeCompare(other.name)),
    superAdminCount: records.filter(({ tier, isActive }) => tier === 'super_admin' && isActive !== false)
      .length,
    restrictedCount: records.filter((record) => record.tier !== 'super_admin' && lacksSome(record)).length,
  };
}

function toAdministrator(profile: Row<'users'>, record: Row<'admin_access'> | undefined): Administrator {
  // As for the administrator himself: the profile's tier counts only without a record.
  const isSuperAdmin = (record ? record.tier : profile.adminTier) === 'super_admin';
  const [fullName, email] = [normalizeText(profile.fullName), normalizeText(profile.email)];
  return {
    uid: profile.id,
    name: firstText(fullName, email),
    email,
    tier: isSuperAdmin ? 'super_admin' : 'standard',
    permissions:
      record && !isSuperAdmin ? normalizeAdminPermissions(record.permissions) : ALL_ADMIN_PERMISSIONS,
    isActive: profile.isActive !== false && record?.isActive !== false,
    isSuspended: profile.isActive === false,
    searchText: toSearchText(fullName, email),
  };
}

/** What has been chosen in the editor: the tier, and single switches. */
export type AccessEdits = { tier: AdminTier } & AdminPermissionSet;

export function isSameAccess(one: Access, other: Access): boolean {
  return (
    one.tier === other.tier &&
    ADMIN_PERMISSION_KEYS.every((key) => one.permissions[key] === other.permissions[key])
  );
}

/** What the editor shows: what has been chosen, and the stored access for all else. */
export function applyEdits(stored: Access, { tier = stored.tier, ...flipped }: Partial<AccessEdits>): Access {
  return {
    tier,
    permissions: tier === 'super_admin' ? ALL_ADMIN_PERMISSIONS : { ...stored.permissions, ...flipped },
  };
}
