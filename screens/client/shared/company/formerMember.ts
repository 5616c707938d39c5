import {
  canApproveQuotation,
  type CommercialViewer,
  isActiveMember,
} from '@/company/access/commercialAccess';
import { getUserProfile } from '@/company/profiles';
import { auth } from '@/records/connection/backend';
import { NoAnswerError } from '@/records/errors';
import { notifyAlert } from '@/ui/dialogs/dialogs';

/**
 * Whether somebody is no longer an active member of the company. If so, it also tells him why he can't act in the
 * company's name. The access rules refuse it as well.
 */
export function stopFormerMember(profile: CommercialViewer | null): boolean {
  if (isActiveMember(profile)) return false;
  notifyAlert(
    'Access Ended',
    'You are no longer an active member of this company. Please contact Tavrel if this is a mistake.',
  );
  return true;
}

/** The same for a member who may not answer quotations. */
export function stopRestrictedMember(profile: CommercialViewer | null): boolean {
  if (canApproveQuotation(profile)) return false;
  notifyAlert('Action unavailable', 'This quote response cannot be completed from your account.');
  return true;
}

/**
 * Whether an action failed with this error because its member has been removed, or restricted, since his page was opened. If so,
 * he is told, and not asked to try again.
 */
export async function tellLostAccess(error: unknown, needsFullAccess = false): Promise<boolean> {
  if (error instanceof NoAnswerError) return false;
  const uid = auth.currentUser?.uid;
  const profile = uid ? await getUserProfile(uid).catch(() => null) : null;
  if (!profile) return false;
  return stopFormerMember(profile) || (needsFullAccess && stopRestrictedMember(profile));
}
