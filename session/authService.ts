import { FirebaseError } from 'firebase/app';
import {
  createUserWithEmailAndPassword,
  deleteUser,
  sendPasswordResetEmail,
  signInWithEmailAndPassword,
  signOut,
  updateProfile,
  type User,
} from 'firebase/auth';
import { completeInvitedCompanySignup } from '@/company/invitedSignup';
import { assertInviteUsableForEmail, type CompanyMemberInvite } from '@/company/inviteRecord';
import { getCompanyMemberInviteByCode } from '@/company/invites';
import { checkNames } from '@/company/profileRecord';
import { createUserProfile } from '@/company/profiles';
import { auth } from '@/records/connection/backend';
import { readRecord } from '@/records/reads';
import { normalizeEmail, textOrNull } from '@/values/text';

export interface RegisterUserInput {
  email: string;
  password: string;
  fullName: string;
  companyName?: string;
  companyInviteCode?: string;
}

export async function loginUser(email: string, password: string): Promise<void> {
  await signInWithEmailAndPassword(auth, email, password);
}

export async function requestPasswordReset(email: string): Promise<void> {
  await sendPasswordResetEmail(auth, normalizeEmail(email));
}

export async function logoutUser(): Promise<void> {
  await signOut(auth);
}

let runningRegistrations = 0;

/**
 * Whether a sign-up is running. Other code must not create the new user's profile then, because it could choose the wrong company.
 */
export function isRegistering(): boolean {
  return runningRegistrations > 0;
}

/** Creates an account and its profile, or neither of them. The new account stays signed in. */
export async function registerUser(input: RegisterUserInput): Promise<void> {
  runningRegistrations += 1;
  try {
    await register(input);
  } finally {
    runningRegistrations -= 1;
  }
}

async function register({ password, ...input }: RegisterUserInput) {
  const email = normalizeEmail(input.email);
  const fullName = input.fullName.trim();
  const companyName = textOrNull(input.companyName);
  checkNames(fullName, companyName);
  // Don't normalize the code here. If it has no valid characters, it would become empty. The user would then get a new company
  // instead of an error.
  const inviteCode = textOrNull(input.companyInviteCode);

  let invite: CompanyMemberInvite | null = null;
  if (inviteCode) {
    invite = await getCompanyMemberInviteByCode(inviteCode);
    // If this user has already accepted the invite, skip this check. `openAccount` then reports that the account exists.
    if (normalizeEmail(invite?.acceptedByEmail) !== email) assertInviteUsableForEmail(invite, email);
  }

  const user = await openAccount(email, password);
  try {
    await updateProfile(user, { displayName: fullName });
    if (invite) {
      await completeInvitedCompanySignup({
        invite,
        uid: user.uid,
        email,
        fullName,
        fallbackCompanyName: companyName,
      });
    } else {
      await createUserProfile({
        uid: user.uid,
        email,
        fullName,
        companyName,
      });
    }
  } catch (error) {
    if (!(await keepsAccount(user, error))) throw error;
  }
}

/**
 * Creates the account. An earlier attempt may have created it, but lost the connection before the profile was stored. In that case,
 * signs in to the existing account.
 */
async function openAccount(email: string, password: string): Promise<User> {
  try {
    return (await createUserWithEmailAndPassword(auth, email, password)).user;
  } catch (error) {
    const isTaken = error instanceof FirebaseError && error.code === 'auth/email-already-in-use';
    const unfinished = isTaken && (await findUnfinishedAccount(email, password).catch(() => null));
    if (!unfinished) throw error;
    return unfinished;
  }
}

async function findUnfinishedAccount(email: string, password: string): Promise<User | null> {
  const { user } = await signInWithEmailAndPassword(auth, email, password);
  const profile = await readRecord(`users/${user.uid}`).catch(() => undefined);
  if (profile === null) return user;
  await signOut(auth);
  return null;
}

/**
 * Called when a sign-up fails after the account was created. If the profile is already stored, keeps the account and returns true,
 * because an invite can't be used twice. Otherwise, deletes the account.
 */
async function keepsAccount(user: User, reason: unknown): Promise<boolean> {
  try {
    const profile = await readRecord(`users/${user.uid}`);
    if (profile) {
      console.warn('Sign-up left a step undone:', reason);
      return true;
    }
    await deleteUser(user);
  } catch (error) {
    console.warn('Unable to roll back failed signup user:', error);
    await signOut(auth).catch(() => undefined);
  }
  return false;
}
