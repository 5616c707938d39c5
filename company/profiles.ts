import { query, serverTimestamp, where, type WithFieldValue } from 'firebase/firestore';
import type { ClientAccessTier } from '@/company/access/accessTiers';
import { isActiveMember } from '@/company/access/commercialAccess';
import {
  type CompanyOwner,
  describeCompany,
  findCompanyName,
  NEW_COMPANY_SETTINGS,
} from '@/company/companyRecord';
import { getCurrentUserCompanyId } from '@/company/companyScope';
import {
  type AppUser,
  type AppUserProfile,
  findMissingClientFields,
  readProfile,
} from '@/company/profileRecord';
import { ensureCompanyMemberNotificationRecipient } from '@/company/recipients/notificationRecipients';
import { queueAppAuditEvent } from '@/records/auditEvents';
import { recordAt, recordsIn } from '@/records/places';
import { readRecord, readRecords } from '@/records/reads';
import type { Row } from '@/records/storedRecords';
import { commitWrites, createRecord } from '@/records/writes';
import { normalizeEmail, normalizeText, textOrNull } from '@/values/text';
import type { UserRole } from '@/values/userRole';

export interface NewUserProfile {
  uid: string;
  email: string;
  fullName: string;
  role?: UserRole;
  /** A client without one founds a company, which gets the client's own id. */
  companyId?: string | null;
  companyName?: string | null;
  clientAccessTier?: ClientAccessTier;
  isPrimaryCompanyUser?: boolean;
  isActive?: boolean;
  companyInviteCode?: string | null;
  createdViaInvite?: boolean;
}

export async function getUserProfile(uid: string): Promise<AppUserProfile | null> {
  const stored = await readRecord(`users/${uid}`);
  return stored && readProfile(uid, stored);
}

/** The profile of whoever has an account with this address. */
export async function findProfileByEmail(email: unknown): Promise<Row<'users'> | undefined> {
  const sameEmail = where('email', '==', normalizeEmail(email));
  return (await readRecords(query(recordsIn('users'), sameEmail)))[0];
}

/**
 * Stores the profile, and for a client who founds a company also that company. Clients then become recipients of the
 * company's e-mails.
 */
export async function createUserProfile(profile: NewUserProfile): Promise<void> {
  const {
    uid,
    email,
    fullName,
    role = 'client',
    clientAccessTier = 'full_access',
    isActive = true,
  } = profile;
  const isClient = role === 'client';
  const givenCompanyId = normalizeText(profile.companyId);
  const companyId = givenCompanyId || (isClient ? uid : null);
  const companyName = profile.companyName ?? null;
  const isPrimary = profile.isPrimaryCompanyUser ?? (isClient && (!givenCompanyId || givenCompanyId === uid));
  const createdViaInvite = profile.createdViaInvite === true;

  await commitWrites(
    (batch) =>
      batch.set(recordAt(`users/${uid}`), {
        email,
        fullName,
        role,
        companyId,
        clientAccessTier,
        companyName,
        isPrimaryCompanyUser: isPrimary,
        isActive,
        companyInviteCode: createdViaInvite ? textOrNull(profile.companyInviteCode) : null,
        createdViaInvite,
        membershipStatus: 'active',
        createdAt: serverTimestamp(),
        updatedAt: serverTimestamp(),
      } satisfies WithFieldValue<AppUser>),
    async () => (await readRecord(`users/${uid}`)) !== null,
  );

  if (isClient && companyId) {
    if (isPrimary) {
      const company = await readRecord(`companies/${companyId}`);
      await ensureCompanyWorkspace(companyId, company, { companyName, fullName, email });
    }
    await ensureCompanyMemberNotificationRecipient({
      companyId,
      userId: uid,
      email,
      displayName: fullName,
      visibilityTier: clientAccessTier,
      isActive,
      resetCategoriesForVisibility: true,
    });
  }

  const label = fullName || email;
  queueAppAuditEvent({
    actorUid: uid,
    actorRole: role,
    actorName: fullName,
    actorEmail: email,
    companyId,
    companyName,
    clientId: isClient ? uid : null,
    clientName: isClient ? fullName : null,
    actionType: 'account_profile_created',
    actionLabel: 'Account profile created',
    entityType: 'user',
    entityId: uid,
    entityLabel: label,
    route: isClient ? `/(admin)/clients/${uid}` : null,
    summary: `${label} was registered as a ${role} account.`,
  });
}

/**
 * Returns the profile for the session. Fields that an older client profile lacks are stored first, and so is his company's
 * new name. The company's record is updated from its primary user while he is active.
 */
export async function normalizeLegacyClientProfile({
  uid,
  fallbackEmail = '',
  fallbackFullName = 'Tavrel User',
}: {
  uid: string;
  fallbackEmail?: string;
  fallbackFullName?: string;
}): Promise<AppUserProfile | null> {
  const stored = await readRecord(`users/${uid}`);
  if (!stored) return null;
  const profile = readProfile(uid, stored);
  if (profile.role !== 'client') return profile;

  const companyId = getCurrentUserCompanyId(profile);
  const isMember = isActiveMember(profile);
  const company = isMember ? await readRecord(`companies/${companyId}`) : null;
  const companyName = findCompanyName(profile, company);
  const changed = {
    ...findMissingClientFields(uid, stored),
    ...(companyName !== normalizeText(profile.companyName) && { companyName }),
  };
  const isComplete = Object.keys(changed).length === 0;
  if (!isComplete) await changeProfile(uid, changed);

  if (profile.isPrimaryCompanyUser && isMember) {
    await ensureCompanyWorkspace(companyId, company, {
      companyName,
      fullName: profile.fullName || fallbackFullName,
      email: profile.email || fallbackEmail,
    });
  }
  return isComplete ? profile : getUserProfile(uid);
}

export function changeProfile(uid: string, fields: object): Promise<void> {
  return commitWrites((batch) =>
    batch.update(recordAt(`users/${uid}`), { ...fields, updatedAt: serverTimestamp() }),
  );
}

async function ensureCompanyWorkspace(
  companyId: string,
  stored: Row<'companies'> | null,
  owner: CompanyOwner,
): Promise<void> {
  const path = `companies/${companyId}` as const;
  const { name, ...contact } = describeCompany(owner);
  // A colleague may have given the company another name since the owner's profile got its own.
  const isNameless = !normalizeText(stored?.name);
  const company = { ...contact, ...(isNameless && { name }), updatedAt: serverTimestamp() };
  if (stored) await commitWrites((batch) => batch.set(recordAt(path), company, { merge: true }));
  else await createRecord(path, { ...company, ...NEW_COMPANY_SETTINGS, createdAt: serverTimestamp() });
}
