import { query, where } from 'firebase/firestore';
import type { AdminPermissionSet } from '@/session/access/adminPermissionKeys';
import { callServerFunction, callToChange, callToMake } from '@/session/callServerFunction';
import { listCompanyMemberInvites } from '@/session/company/memberInvites';
import { recordsIn } from '@/session/places';
import { readRecords } from '@/session/reads';
import type { AdminTier, ClientAccessTier, UserRole } from '@/session/types';
import { normalizeEmail, normalizeText } from '@/values/text';

/** One client account, with the fields that the administrator may see. */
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
  /** False also for members who were removed from their company. An entry without it counts as active. */
  isActive?: boolean;
  /** "owner" for a company's primary user, else as stored: "active" or "removed". */
  membershipStatus: string;
  /** Older profiles in a hosted directory may have this instead of `fullName`. */
  name?: string;
  /** Set only when the client isn't active. */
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
  return callToChange('superAdminSetAdminAccess', access);
}

/** Suspending an administrator also ends his sign-ins on every device. */
export function setAdministratorStatus(targetUid: string, enabled: boolean): Promise<void> {
  return callToChange('superAdminSetAdminStatus', { targetUid, enabled });
}

export function revokeAdministratorSessions(targetUid: string): Promise<void> {
  return callToChange('superAdminRevokeAdminSessions', { targetUid });
}

export interface NewManagedAccount {
  fullName: string;
  email: string;
  role: UserRole;
  /** The next three are for clients only. Without an id and a code the client founds a company of that name. */
  companyId?: string;
  companyName?: string;
  inviteCode?: string;
  accessTier: ClientAccessTier;
}

/** The person gets an e-mail with a link to set a password. */
export async function createManagedAccount(account: NewManagedAccount): Promise<void> {
  await callToMake('adminCreateAccount', account, async () => {
    const sameEmail = where('email', '==', normalizeEmail(account.email));
    const found = await readRecords(query(recordsIn('users'), sameEmail));
    return found.find(({ fullName, role }) => fullName === account.fullName && role === account.role);
  });
}

export function createCompanyInvitation(invitation: {
  email: string;
  displayName: string;
  companyId: string;
  accessTier: ClientAccessTier;
}): Promise<{ inviteCode: string }> {
  const { email, companyId, ...entries } = invitation;
  return callToMake('adminCreateCompanyInvite', invitation, async () => {
    const invites = await listCompanyMemberInvites(companyId);
    return invites.find(
      (invite) =>
        invite.status === 'pending' &&
        invite.email === normalizeEmail(email) &&
        normalizeText(invite.displayName) === entries.displayName &&
        invite.clientAccessTier === entries.accessTier,
    );
  });
}

/** `authIdentityMissing` means that the profile was changed but has no sign-in account. */
export function updateManagedAccountRole(
  change: { targetUid: string } & Pick<
    NewManagedAccount,
    'role' | 'companyId' | 'companyName' | 'accessTier'
  >,
): Promise<{ authIdentityMissing?: boolean }> {
  return callToChange('adminUpdateAccountRole', change);
}

/** The server deletes the account after half an hour, unless the request is withdrawn. */
export function requestManagedAccountDeletion(targetUid: string, reason?: string): Promise<void> {
  return callToChange('adminRequestAccountDeletion', { targetUid, reason });
}

export function cancelManagedAccountDeletion(targetUid: string): Promise<void> {
  return callToChange('adminCancelAccountDeletion', { targetUid });
}
