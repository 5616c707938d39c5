import { type ClientAccessTier, readClientAccessTier } from '@/company/access/accessTiers';
import { type AdminTier, readAdminTier } from '@/company/access/adminAccess';
import { Refusal } from '@/records/refusals';
import type { Fields, Loosely } from '@/values/recordShape';
import { toDateByMillis, toIsoText } from '@/values/storedTimes';
import { firstText, normalizeText, textOrNull } from '@/values/text';
import { normalizeUserRole, type UserRole } from '@/values/userRole';

// What is stored of a person and what it means, without any reading or writing: the app, the access rules and the server
// functions all go by it.

/**
 * A profile as it is stored in `users/{uid}`. Older ones may lack any field, and have a `name` or a `displayName` in place of
 * a `fullName`, and a `company` in place of a `companyName`.
 */
type StoredProfile = Loosely<Omit<AppUserProfile, 'id'>> & Fields<'name' | 'displayName' | 'company'>;

declare module '@/records/storedRecords' {
  interface StoredRecords {
    users: StoredProfile;
  }
}

/** A person's profile as it has been read: every field is there. */
export interface AppUserProfile {
  /** The sign-in account's uid. */
  id: string;
  email: string;
  fullName: string;
  phoneNumber: string | null;
  phone: string | null;
  /** Null when the stored role is unknown to the app. */
  role: UserRole | null;
  /** Former clients keep theirs: whoever looks for a company's people asks for their role too. */
  companyId: string | null;
  companyName: string | null;
  clientAccessTier: ClientAccessTier;
  isPrimaryCompanyUser: boolean;
  /** Removed members can have this too: `isActiveMember` tells who still belongs to the company. */
  isActive: boolean;
  companyInviteCode: string | null;
  createdViaInvite: boolean;
  membershipStatus: 'active' | 'removed';
  /** As stored. */
  removedFromCompanyAt: unknown;
  removedFromCompanyBy: string | null;
  photoURL: string | null;
  adminTier: AdminTier | null;
  /** ISO-8601 text, empty when unknown. */
  createdAt: string;
  updatedAt: string;
  /** The same. Empty for who has always had this role, and where that was changed before it was noted. */
  roleChangedAt: string;
}

/** Far more than a person or a company has. Names are compared with each other for every record that somebody signs. */
export const LONGEST_NAME = 1000;

export function checkNames(...names: unknown[]) {
  if (names.some((name) => normalizeText(name).length > LONGEST_NAME)) {
    throw new Refusal(`A name can have no more than ${LONGEST_NAME} letters.`);
  }
}

type Membership = Pick<
  AppUserProfile,
  'id' | 'role' | 'companyId' | 'clientAccessTier' | 'isPrimaryCompanyUser' | 'isActive' | 'membershipStatus'
>;

/** The part of a profile on which rights depend. The access rules ask for it all the time. */
export function readMembership(id: string, stored: StoredProfile): Membership {
  const role = normalizeUserRole(stored.role || 'client');
  const isClient = role === 'client';
  // A company has the id of the client who founded it.
  const companyId = textOrNull(stored.companyId) ?? (isClient ? id : null);
  return {
    id,
    role,
    companyId,
    clientAccessTier: readClientAccessTier(stored.clientAccessTier),
    isPrimaryCompanyUser:
      typeof stored.isPrimaryCompanyUser === 'boolean'
        ? stored.isPrimaryCompanyUser
        : isClient && companyId === id,
    isActive: stored.isActive !== false,
    membershipStatus: stored.membershipStatus === 'removed' ? 'removed' : 'active',
  };
}

export function readProfile(id: string, stored: StoredProfile): AppUserProfile {
  const phoneNumber = filledText(stored.phoneNumber);
  const phone = filledText(stored.phone);
  return {
    ...readMembership(id, stored),
    email: filledText(stored.email) ?? '',
    fullName: filledText(stored.fullName) ?? '',
    phoneNumber: phoneNumber ?? phone,
    phone: phone ?? phoneNumber,
    companyName: filledText(stored.companyName),
    companyInviteCode: filledText(stored.companyInviteCode),
    createdViaInvite: stored.createdViaInvite === true,
    removedFromCompanyAt: stored.removedFromCompanyAt ?? null,
    removedFromCompanyBy: filledText(stored.removedFromCompanyBy),
    photoURL: filledText(stored.photoURL),
    adminTier: filledText(stored.adminTier) ? readAdminTier(stored.adminTier) : null,
    createdAt: toIsoText(stored.createdAt),
    updatedAt: toIsoText(stored.updatedAt),
    roleChangedAt: toIsoText(stored.roleChangedAt),
  };
}

/** Since when somebody has his present role. */
export function findRoleStart(
  profile: Fields<'roleChangedAt' | 'createdAt'> | null | undefined,
): Date | null {
  return toDateByMillis(profile?.roleChangedAt) ?? toDateByMillis(profile?.createdAt);
}

/** Older profiles have a `name` in place of a `fullName`. */
export function findFullName(profile: Fields<'fullName' | 'name'> | null | undefined): string {
  return firstText(profile?.fullName, profile?.name);
}

/**
 * The record of a new profile; `now` is the time of the write. What isn't given is stored as it would be read: so a client
 * without a company founds one.
 */
export function buildProfile<Time>(id: string, given: StoredProfile, now: Time) {
  const profile = readProfile(id, given);
  return {
    email: profile.email,
    fullName: profile.fullName,
    role: profile.role,
    companyId: profile.companyId,
    clientAccessTier: profile.clientAccessTier,
    companyName: profile.companyName,
    isPrimaryCompanyUser: profile.isPrimaryCompanyUser,
    isActive: profile.isActive,
    companyInviteCode: profile.companyInviteCode,
    createdViaInvite: profile.createdViaInvite,
    membershipStatus: profile.membershipStatus,
    createdAt: now,
    updatedAt: now,
  };
}

/** What his profile says of a member from his removal on. */
export function buildRemoval<Time>(removedBy: string | null, now: Time) {
  return {
    isActive: false,
    membershipStatus: 'removed',
    removedFromCompanyAt: now,
    removedFromCompanyBy: removedBy,
    updatedAt: now,
  };
}

export function buildAccessChange<Time>(
  tier: ClientAccessTier | undefined,
  isActive: boolean | undefined,
  now: Time,
) {
  return {
    ...(tier && { clientAccessTier: tier }),
    ...(isActive !== undefined && { isActive }),
    updatedAt: now,
  };
}

/** Whether somebody is among his company's people now, switched off or not. */
export function isCompanyMember({ role, membershipStatus }: AppUserProfile): boolean {
  return role === 'client' && membershipStatus !== 'removed';
}

/** What a client's profile lacks, as it reads without that. Stored values stay as they are. */
export function findMissingClientFields(id: string, stored: StoredProfile): Partial<AppUserProfile> {
  const { companyId, clientAccessTier, isPrimaryCompanyUser, isActive, membershipStatus, phone } =
    readProfile(id, stored);
  return {
    ...(!textOrNull(stored.companyId) && { companyId }),
    ...(!filledText(stored.clientAccessTier) && { clientAccessTier }),
    ...(typeof stored.isPrimaryCompanyUser !== 'boolean' && { isPrimaryCompanyUser }),
    ...(typeof stored.isActive !== 'boolean' && { isActive }),
    ...(!filledText(stored.membershipStatus) && { membershipStatus }),
    ...(!filledText(stored.phoneNumber) && phone && { phoneNumber: phone.trim() }),
  };
}

/** A stored text unchanged, or null when it is blank or not a text. */
function filledText(value: unknown): string | null {
  return typeof value === 'string' && value.trim() ? value : null;
}
