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
  /** False for members removed from their company too. An entry without it counts as active. */
  isActive?: boolean;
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

export interface NewManagedAccount {
  fullName: string;
  email: string;
  role: UserRole;
  /** These three only for a client. Without an id and a code he founds a company of that name. */
  companyId?: string;
  companyName?: string;
  inviteCode?: string;
  accessTier: ClientAccessTier;
}

/** The person is sent an e-mail with which to set a password. */
export function createManagedAccount(account: NewManagedAccount): Promise<void> {
  return callServerFunction('adminCreateAccount', account);
}

export function createCompanyInvitation(invitation: {
  email: string;
  displayName: string;
  companyId: string;
  accessTier: ClientAccessTier;
}): Promise<{ inviteCode: string }> {
  return callServerFunction('adminCreateCompanyInvite', invitation);
}

/** `authIdentityMissing`: the profile was changed, but nobody can sign in to it. */
export function updateManagedAccountRole(
  change: { targetUid: string } & Pick<
    NewManagedAccount,
    'role' | 'companyId' | 'companyName' | 'accessTier'
  >,
): Promise<{ authIdentityMissing?: boolean }> {
  return callServerFunction('adminUpdateAccountRole', change);
}

/** The server deletes the account half an hour later, unless that is undone. */
export function requestManagedAccountDeletion(targetUid: string, reason?: string): Promise<void> {
  return callServerFunction('adminRequestAccountDeletion', { targetUid, reason });
}

export function cancelManagedAccountDeletion(targetUid: string): Promise<void> {
  return callServerFunction('adminCancelAccountDeletion', { targetUid });
}
