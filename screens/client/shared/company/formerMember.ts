import { type CommercialViewer, isActiveMember } from '@/session/access/commercialAccess';
import { notifyAlert } from '@/shell/dialogs';

/**
 * Stops whoever is no active member any more before he sends, changes or answers a request in the company's name, and tells
 * him why. The access rules refuse it as well.
 */
export function stopFormerMember(profile: CommercialViewer | null): boolean {
  if (isActiveMember(profile)) return false;
  notifyAlert(
    'Access Ended',
    'You are no longer an active member of this company. Please contact Tavrel if this is a mistake.',
  );
  return true;
}
