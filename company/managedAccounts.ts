import type { ClientAccessTier } from '@/company/access/accessTiers';
import type { AdminTier } from '@/company/access/adminAccess';
import type { AdminPermissionSet } from '@/company/access/adminPermissionKeys';
import { answersForCompany, type CommercialViewer } from '@/company/access/commercialAccess';
import { listCompanyMemberInvites } from '@/company/invites';
import { findProfileByEmail } from '@/company/profiles';
import { callServerFunction, callToChange, callToMake } from '@/records/callServerFunction';
import type { Edit } from '@/records/edits';
import { recordsIn } from '@/records/places';
import { readRecord, readRecords } from '@/records/reads';
import { Refusal } from '@/records/refusals';
import type { Fields } from '@/values/recordShape';
import { firstText, normalizeEmail, normalizeText } from '@/values/text';
import type { UserRole } from '@/values/userRole';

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
  /** Set only when his deletion is scheduled. */
  isLeaving?: true;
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
export async function createManagedAccount(account: Edit<NewManagedAccount>): Promise<void> {
  await callToMake('adminCreateAccount', account, async () => {
    const made = await findProfileByEmail(account.entries.email);
    return made && { id: made.id, entries: { fullName: normalizeText(made.fullName) }, answer: null };
  });
}

export function createCompanyInvitation(
  invitation: Edit<{
    email: string;
    displayName: string;
    companyId: string;
    accessTier: ClientAccessTier;
  }>,
): Promise<{ inviteCode: string }> {
  return callToMake('adminCreateCompanyInvite', invitation, async () => {
    const { companyId, email: typed } = invitation.entries;
    const invites = await listCompanyMemberInvites(companyId);
    const email = normalizeEmail(typed);
    const made = invites.find((invite) => invite.status === 'pending' && invite.email === email);
    if (!made) return undefined;
    const entries = { displayName: normalizeText(made.displayName), accessTier: made.clientAccessTier };
    return { id: made.id, entries, answer: made };
  });
}

/** `authIdentityMissing` means that the profile was changed but has no sign-in account. */
export async function updateManagedAccountRole({
  shownRole,
  ...change
}: {
  targetUid: string;
  /** The one that he decides to change: a colleague may have given the account another by now. */
  shownRole: string;
} & Pick<NewManagedAccount, 'role' | 'companyId' | 'companyName' | 'accessTier'>): Promise<{
  authIdentityMissing?: boolean;
}> {
  const now = normalizeText((await readRecord(`users/${change.targetUid}`))?.role);
  if (now && ![shownRole, change.role].includes(now)) {
    throw new Refusal(`The role has changed meanwhile to ${now}. Please look at it again.`);
  }
  return callToChange('adminUpdateAccountRole', change);
}

declare module '@/records/storedRecords' {
  interface StoredRecords {
    account_deletion_requests: Fields<
      'targetUid' | 'targetName' | 'targetEmail' | 'status' | 'executeAfter' | 'requestedAt'
    >;
  }
}

/** Whether a scheduled deletion is still to come. With any other status it has been carried out or undone. */
export function isDeletionQueued({ status }: { status?: unknown }): boolean {
  return ['awaiting_second_approval', 'cooling_off'].includes(normalizeText(status));
}

/** The ids of those whose deletion is scheduled. Empty for administrators who may not see that. */
export async function readLeavingIds(): Promise<ReadonlySet<string>> {
  const requests = await readRecords(recordsIn('account_deletion_requests')).catch(() => []);
  return new Set(requests.filter(isDeletionQueued).map(({ id, targetUid }) => firstText(targetUid, id)));
}

/**
 * Whether nobody else at his company could see and answer quotations and bills. Whoever is `leaving`, because his deletion is
 * scheduled, doesn't count.
 */
export function answersAlone(
  id: string,
  colleagues: readonly (CommercialViewer & { id: string })[],
  leaving: ReadonlySet<string>,
): boolean {
  const answering = colleagues.filter((person) =>
    answersForCompany({ ...person, isLeaving: leaving.has(person.id) }),
  );
  return answering.length === 1 && answering[0]?.id === id;
}

/** The server deletes the account after half an hour, unless the request is withdrawn. */
export function requestManagedAccountDeletion(targetUid: string, reason?: string): Promise<void> {
  return callToChange('adminRequestAccountDeletion', { targetUid, reason });
}

export function cancelManagedAccountDeletion(targetUid: string): Promise<void> {
  return callToChange('adminCancelAccountDeletion', { targetUid });
}
