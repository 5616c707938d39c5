import { joinCompany } from '@/backend/functions/joiningCompanies';
import { switchMemberRecipient } from '@/backend/functions/memberRecipients';
import {
  becomeAdmin,
  leaveAdmin,
  requireAdmin,
  requireRole,
  requireTarget,
} from '@/backend/functions/protection';
import type { ServerFunction } from '@/backend/functions/types';
import { serverTime } from '@/backend/records';
import { findFullName } from '@/company/profileRecord';
import { normalizeText } from '@/values/text';

/** The profile keeps what it says about a company, so that a mistaken change can be taken back. */
export const adminUpdateAccountRole: ServerFunction = async (input, context) => {
  const { records, accounts } = context;
  const actor = requireAdmin(context, 'accounts_manage');
  const role = requireRole(input.role);
  const { id: uid, role: previousRole, isActive, data } = requireTarget(records, actor, input.targetUid);

  const email = normalizeText(data.email);
  const fullName = findFullName(data);
  const companyId = normalizeText(data.companyId);
  const needsCompany = role === 'client' && previousRole !== 'client' && !companyId;
  const steps = [
    needsCompany && joinCompany(records, { uid, email, fullName }, { ...input, inviteCode: null }),
    role === 'admin' && previousRole !== 'admin' && becomeAdmin(records, actor, uid),
    role !== 'admin' && previousRole === 'admin' && leaveAdmin(records, uid),
  ].filter((step) => step !== false);

  // The company's e-mails follow his membership.
  const isMember = role === 'client' && isActive;
  const changesSides = (role === 'client') !== (previousRole === 'client') && !needsCompany;
  const recipients = changesSides
    ? switchMemberRecipient(records, companyId || uid, { uid, email }, isMember)
    : [];

  await records.commit([
    {
      update: `users/${uid}`,
      data: { ...Object.assign({}, ...steps.map(({ profile }) => profile)), role, updatedAt: serverTime },
    },
    ...steps.flatMap(({ changes }) => changes),
    ...recipients,
  ]);
  return { authIdentityMissing: accounts.get(uid) === null };
};
