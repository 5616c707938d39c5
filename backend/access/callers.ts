import type { Fields, RecordReader } from '@/backend/records';
import { readClientAccessTier } from '@/session/accessTiers';
import type { AdminPermissionKey, AdminPermissionSet } from '@/session/adminPermissionKeys';
import { ALL_ADMIN_PERMISSIONS, normalizeAdminPermissions } from '@/session/adminPermissions';
import { normalizeText } from '@/session/text';
import type { ClientAccessTier } from '@/session/types';

/** A profile as far as rights depend on it. */
export interface Person {
  id: string;
  /** "admin", "staff" or "client"; any other stored text opens nothing. */
  role: string;
  /** Of clients: the company whose records are theirs. The empty text for everybody else. */
  companyId: string;
  clientAccessTier: ClientAccessTier;
  /** False for removed members too. */
  isActive: boolean;
  isPrimaryCompanyUser: boolean;
  /** The whole stored record. */
  data: Fields;
}

/** Null when nobody is signed in or the account has no profile yet. */
export function findPerson(records: RecordReader, uid: string | null | undefined): Person | null {
  const record = uid ? records.get(`users/${uid}`) : null;
  return record && toPerson(record.id, record.data);
}

export function toPerson(id: string, data: Fields): Person {
  const role = typeof data.role === 'string' && data.role ? data.role : 'client';
  const isClient = role === 'client';
  const companyId = isClient ? normalizeText(data.companyId) || id : '';
  return {
    id,
    role,
    companyId,
    clientAccessTier: readClientAccessTier(data.clientAccessTier),
    isActive: data.isActive !== false && data.membershipStatus !== 'removed',
    isPrimaryCompanyUser:
      typeof data.isPrimaryCompanyUser === 'boolean'
        ? data.isPrimaryCompanyUser
        : isClient && companyId === id,
    data,
  };
}

export interface AdminRights {
  isSuperAdmin: boolean;
  /** All of them for a super administrator, whatever is stored. */
  permissions: AdminPermissionSet;
  isActive: boolean;
}

/** Null for everybody who isn't an administrator. One without an access record holds every permission. */
export function findAdminRights(records: RecordReader, uid: string | null | undefined): AdminRights | null {
  const person = findPerson(records, uid);
  if (person?.role !== 'admin') return null;
  const access = records.get(`admin_access/${person.id}`)?.data;
  const isSuperAdmin = (access ? access.tier : person.data.adminTier) === 'super_admin';
  return {
    isSuperAdmin,
    permissions:
      isSuperAdmin || !access ? ALL_ADMIN_PERMISSIONS : normalizeAdminPermissions(access.permissions),
    isActive: person.data.isActive !== false && access?.isActive !== false,
  };
}

/** Whether this is an active administrator who holds one of these permissions; without any named, any will do. */
export function isAdminWith(
  records: RecordReader,
  uid: string | null | undefined,
  ...anyOf: AdminPermissionKey[]
): boolean {
  const rights = findAdminRights(records, uid);
  return (
    rights !== null && rights.isActive && (anyOf.length === 0 || anyOf.some((key) => rights.permissions[key]))
  );
}
