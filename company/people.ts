import type { Timestamp } from 'firebase/firestore';
import type { AdminPermissionSet } from '@/company/access/adminPermissionKeys';
import type { Fields, Loosely } from '@/values/recordShape';
import type { UserRole } from '@/values/userRole';

export type ClientAccessTier = 'full_access' | 'restricted_access';
type MembershipStatus = 'active' | 'removed';
export type AdminTier = 'standard' | 'super_admin';

/**
 * A person's profile as it is stored in `users/{uid}`. Older records may lack any of these; `toUserProfile` fills them
 * in.
 */
export interface AppUser extends Partial<Omit<AppUserProfile, 'id' | 'createdAt' | 'updatedAt'>> {
  /** What older records have in place of `fullName`. */
  name?: string;
  createdAt?: Timestamp;
  updatedAt?: Timestamp;
}

declare module '@/records/storedRecords' {
  interface StoredRecords {
    /** Some older profiles have a `displayName` in place of a `fullName`, and a `company` in place of a `companyName`. */
    users: Loosely<AppUser> & Fields<'displayName' | 'company'>;
  }
}

/** An administrator's rights as they are stored in `admin_access/{uid}`. Only server functions write them. */
interface AdminAccessRecord {
  /** Anything but "super_admin" means "standard". */
  tier?: AdminTier;
  /** Only `true` grants. */
  permissions?: Partial<AdminPermissionSet>;
  /** False while he is suspended. */
  isActive?: boolean;
  /** Who has changed them last. */
  updatedBy?: string;
}

declare module '@/records/storedRecords' {
  interface StoredRecords {
    admin_access: Loosely<AdminAccessRecord>;
  }
}

/** A person's profile as the session has it: every field is there. */
export interface AppUserProfile {
  /** The sign-in account's uid. */
  id: string;
  email: string;
  fullName: string;
  phoneNumber: string | null;
  phone: string | null;
  /** Null when the stored role is unknown to the app. */
  role: UserRole | null;
  companyId: string | null;
  companyName: string | null;
  clientAccessTier: ClientAccessTier;
  isPrimaryCompanyUser: boolean;
  isActive: boolean;
  companyInviteCode: string | null;
  createdViaInvite: boolean;
  membershipStatus: MembershipStatus;
  removedFromCompanyAt: Timestamp | null;
  removedFromCompanyBy: string | null;
  photoURL: string | null;
  adminTier: AdminTier | null;
  /** ISO-8601 text, empty when unknown. */
  createdAt: string;
  updatedAt: string;
}

/** The ids by which a user's company finds its records. Texts, possibly empty. */
export interface CompanyScope {
  companyId: string;
  /** Older records have only the id of the client user who owned them. */
  legacyClientId: string;
  uid: string;
}
