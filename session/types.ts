import type { User } from 'firebase/auth';
import type { Timestamp } from 'firebase/firestore';
import type { AdminPermissionSet } from '@/session/access/adminPermissionKeys';

export type UserRole = 'admin' | 'client' | 'staff';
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

/** An administrator's rights as they are stored in `admin_access/{uid}`. Only server functions write them. */
export interface AdminAccessRecord {
  /** Anything but "super_admin" means "standard". */
  tier?: AdminTier;
  /** Only `true` grants. */
  permissions?: Partial<AdminPermissionSet>;
  /** False while he is suspended. */
  isActive?: boolean;
  /** Who has changed them last. */
  updatedBy?: string;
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

export interface RegisterUserInput {
  email: string;
  password: string;
  fullName: string;
  companyName?: string;
  companyInviteCode?: string;
}

/** What `useAuth` returns. Check `loading` before the other fields. */
export interface Session {
  firebaseUser: User | null;
  appUser: AppUserProfile | null;
  loading: boolean;
  /**
   * How many times in a row the account's profile couldn't be read. Meanwhile `loading` is true, and the session tries
   * again.
   */
  failedLoads: number;
  /** Whose sign-in has ended without his doing, on another device or in another tab. */
  endedUid: string | null;
  refreshAppUser: () => Promise<void>;
  signIn: (email: string, password: string) => Promise<void>;
  signUp: (input: RegisterUserInput) => Promise<void>;
  resetPassword: (email: string) => Promise<void>;
  signOutUser: () => Promise<void>;
}

/** The ids by which a user's company finds its records. Texts, possibly empty. */
export interface CompanyScope {
  companyId: string;
  /** Older records have only the id of the client user who owned them. */
  legacyClientId: string;
  uid: string;
}
