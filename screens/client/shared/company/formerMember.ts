import { type CommercialViewer, isActiveMember } from '@/session/access/commercialAccess';
import { notifyAlert } from '@/shell/dialogs';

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
