import type { AdminPermissionSet } from '@/session/access/adminPermissionKeys';
import { callServerFunction } from '@/session/callServerFunction';
import type { AdminTier, ClientAccessTier, UserRole } from '@/session/types';

/** One client account as an administrator may see it. */
export interface ClientDirectoryEntry {
  uid: string;
  role: UserRole;
  fullName: string;
  /** Contact details are empty for administrators who may not see them. */
  email: string;
  phoneNumber: string;
  companyId: string;
  companyName: string;
  clientAccessTier: ClientAccessTier;
  isPrimaryCompanyUser: boolean;
  /** False for members removed from their company too. */
  isActive: boolean;
  /** "owner" for a company's primary user, else as stored: "active" or "removed". */
  membershipStatus: string;
  /** What a hosted directory may hand on of older profiles, in place of `fullName`. */
  name?: string;
  /** Only there when the client is not active. */
  status?: string;
}

export interface AdministratorAccess {
  targetUid: string;
  tier: AdminTier;
  permissions: AdminPermissionSet;
}

/** Every client account, or only the one asked for. */
export function getVisibleClientDirectory(targetUid?: string): Promise<{ clients: ClientDirectoryEntry[] }> {
  return callServerFunction('adminGetClientDirectory', { targetUid });
}

export function setAdministratorAccess(access: AdministratorAccess): Promise<void> {
  return callServerFunction('superAdminSetAdminAccess', access);
}

/** Suspending an administrator also ends his sign-ins on every device. */
export function setAdministratorStatus(targetUid: string, enabled: boolean): Promise<void> {
  return callServerFunction('superAdminSetAdminStatus', { targetUid, enabled });
}

export function revokeAdministratorSessions(targetUid: string): Promise<void> {
  return callServerFunction('superAdminRevokeAdminSessions', { targetUid });
}
