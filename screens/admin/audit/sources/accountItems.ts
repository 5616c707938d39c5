import { isActiveMember } from '@/company/access/commercialAccess';
import { findFullName } from '@/company/profileRecord';
import type { Row } from '@/records/storedRecords';
import { type AppAuditFeedItem, findLatestTime, routeTo } from '@/screens/admin/audit/auditItem';
import { toTitleCase } from '@/values/statusWords';
import { firstText, normalizeText } from '@/values/text';

const roleOf = (profile: Row<'users'>) => firstText(profile.role, 'client').toLowerCase();
const statusOf = (invite: Row<'company_member_invites'>) => firstText(invite.status, 'pending').toLowerCase();

/** Lists and counts every profile and every invite. */
export function buildAccountAudit(
  profiles: readonly Row<'users'>[],
  invites: readonly Row<'company_member_invites'>[],
) {
  const admins = profiles.filter((profile) => roleOf(profile) === 'admin').length;
  const staff = profiles.filter((profile) => roleOf(profile) === 'staff').length;
  return {
    items: [...profiles.map(toProfileItem), ...invites.map(toInviteItem)],
    counts: {
      admins,
      staff,
      clients: profiles.length - admins - staff,
      inactive: profiles.filter((profile) => !isActiveMember(profile)).length,
      pendingInvites: invites.filter((invite) => statusOf(invite) === 'pending').length,
    },
  };
}

function toProfileItem(profile: Row<'users'>): AppAuditFeedItem {
  const role = roleOf(profile);
  const title = firstText(findFullName(profile), profile.companyName, profile.email, 'Account');
  const tabOfRole = role === 'staff' ? 'staff' : 'dashboard';
  return {
    id: `user-${profile.id}`,
    tab: 'everyone',
    title,
    subtitle: `${toTitleCase(role)} account ${isActiveMember(profile) ? 'active' : 'inactive'}`,
    meta: firstText(profile.email, profile.companyName, 'Account record'),
    tone: isActiveMember(profile) ? 'info' : 'warning',
    route: role === 'client' ? routeTo('clients', profile.id) : `/(admin)/(tabs)/${tabOfRole}`,
    companyName: normalizeText(profile.companyName),
    clientName: role === 'client' ? title : undefined,
    occurredAt: findLatestTime(profile.updatedAt, profile.createdAt),
  };
}

function toInviteItem(invite: Row<'company_member_invites'>): AppAuditFeedItem {
  const status = statusOf(invite);
  const person = firstText(invite.displayName, invite.email);
  return {
    id: `invite-${invite.id}`,
    tab: 'everyone',
    title: person || 'Pending invite',
    subtitle: `${toTitleCase(status)} company invite`,
    meta: firstText(invite.companyName, invite.clientAccessTier, 'Invite record'),
    tone: status === 'pending' ? 'warning' : 'info',
    route: '/(admin)/(tabs)/clients',
    companyName: normalizeText(invite.companyName),
    clientName: person,
    occurredAt: findLatestTime(invite.updatedAt, invite.invitedAt, invite.createdAt),
  };
}
