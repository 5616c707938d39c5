import { getRandomBytes } from 'expo-crypto';
import { collection, doc, query, serverTimestamp, where } from 'firebase/firestore';
import { normalizeCompanyAccessTier } from '@/session/access/accessTiers';
import { queueAppAuditEvent } from '@/session/auditEvents';
import { db } from '@/session/backend';
import {
  assertCanInvite,
  assertInviteIsComplete,
  assertInviteUsableForEmail,
  buildInviteCode,
  buildInviteRecord,
  CompanyInviteError,
  type CompanyMemberInvite,
  normalizeCompanyInviteCode,
  normalizeInvite,
} from '@/session/company/companyInvites';
import {
  ensureCompanyMemberNotificationRecipient,
  switchOffMemberRecipient,
} from '@/session/company/notificationRecipients';
import { codeOf } from '@/session/errors';
import { markIn } from '@/session/marks';
import { toIsoText } from '@/session/profiles';
import { readRecord, readRecords, type Row } from '@/session/reads';
import { isValidEmail, normalizeEmail, normalizeText, textOrNull } from '@/values/text';
import type { ClientAccessTier } from '@/session/types';
import { changeRecords, commitWrites, deliverWhenOnline } from '@/session/writes';

export interface NewCompanyInvite {
  companyId: string;
  companyName?: string | null;
  email: string;
  displayName?: string | null;
  clientAccessTier?: ClientAccessTier;
  /** The inviting administrator. */
  invitedBy?: string | null;
}

export interface CompanyMember {
  id: string;
  email: string;
  fullName: string;
  role: string;
  companyId: string | null;
  clientAccessTier: ClientAccessTier;
  companyName: string | null;
  isPrimaryCompanyUser: boolean;
  isActive: boolean;
  companyInviteCode: string | null;
  createdViaInvite: boolean;
  membershipStatus: string;
  removedFromCompanyAt: unknown;
  removedFromCompanyBy: string | null;
  /** ISO-8601 text, empty when unknown. */
  createdAt: string;
  updatedAt: string;
}

export function getCompanyInviteErrorMessage(error: unknown): string {
  if (codeOf(error) === 'permission-denied') {
    return 'We could not verify this invite code. Ask Tavrel to confirm the invite is still active.';
  }
  const message = normalizeText((error as { message?: unknown } | null)?.message);
  return message || 'Unable to complete this company invite signup.';
}

export async function getCompanyMemberInviteByCode(code: unknown): Promise<CompanyMemberInvite | null> {
  const inviteCode = normalizeCompanyInviteCode(code);
  const stored = inviteCode ? await readRecord(`company_member_invites/${inviteCode}`) : null;
  return stored && normalizeInvite(stored.id, stored);
}

/** Pending invites first, then by name. */
export async function listCompanyMemberInvites(companyId: unknown): Promise<CompanyMemberInvite[]> {
  const id = normalizeText(companyId);
  if (!id) return [];
  const rows = await readRecords(
    query(collection(db, 'company_member_invites'), where('companyId', '==', id)),
  );
  const rank = ({ status }: CompanyMemberInvite) => (status === 'pending' ? 0 : 1);
  const nameOf = ({ displayName, email }: CompanyMemberInvite) => displayName ?? email;
  return rows
    .map((row) => normalizeInvite(row.id, row))
    .sort((one, other) => rank(one) - rank(other) || nameOf(one).localeCompare(nameOf(other)));
}

/** The client users who belong to the company now: the primary user first, then active ones, then by name. */
export async function listCompanyMembers(companyId: unknown): Promise<CompanyMember[]> {
  const id = normalizeText(companyId);
  if (!id) return [];
  const rows = await readRecords(query(collection(db, 'users'), where('companyId', '==', id)));
  const rank = (member: CompanyMember) => (member.isPrimaryCompanyUser ? 0 : member.isActive ? 1 : 2);
  return rows
    .map(toMember)
    .filter(({ role, membershipStatus }) => role === 'client' && membershipStatus !== 'removed')
    .sort((one, other) => rank(one) - rank(other) || labelOf(one).localeCompare(labelOf(other)));
}

export async function createCompanyMemberInvite(input: NewCompanyInvite): Promise<CompanyMemberInvite> {
  assertInviteIsComplete(input);
  const [members, invites] = await Promise.all([
    listCompanyMembers(input.companyId),
    listCompanyMemberInvites(input.companyId),
  ]);
  const memberEmails = members.map(({ email }) => email);
  assertCanInvite(input, memberEmails, invites);

  const inviteCode = await drawUnusedCode();
  const record = buildInviteRecord(inviteCode, input, serverTimestamp());
  await commitWrites((batch) => batch.set(doc(db, 'company_member_invites', inviteCode), record));
  const invite = await getCompanyMemberInviteByCode(inviteCode);
  if (!invite) throw new CompanyInviteError('invite_not_found');

  const { companyId, companyName, displayName, email } = invite;
  const label = displayName ?? email;
  queueAppAuditEvent({
    actorUid: input.invitedBy,
    companyId,
    companyName,
    actionType: 'company_member_invited',
    actionLabel: 'Company member invited',
    entityType: 'company_member_invite',
    entityId: inviteCode,
    entityLabel: label,
    route: '/(admin)/(tabs)/clients',
    summary: `${label} was invited to ${companyName ?? 'the company'}.`,
  });
  return invite;
}

/** Makes a new account a member of the company that invited it. */
export async function completeInvitedCompanySignup(input: {
  invite: CompanyMemberInvite;
  uid: string;
  email: string;
  fullName: string;
  fallbackCompanyName?: string | null;
}): Promise<void> {
  const uid = normalizeText(input.uid);
  const email = normalizeEmail(input.email);
  const fullName = normalizeText(input.fullName);
  const inviteCode = normalizeCompanyInviteCode(input.invite.inviteCode);
  if (!uid) throw new Error('Unable to confirm your account.');
  if (!inviteCode) throw new Error('Enter a valid company invite code.');
  assertInviteUsableForEmail(input.invite, email);
  // It may have been revoked while the account was being made.
  const invite = await getCompanyMemberInviteByCode(inviteCode);
  assertInviteUsableForEmail(invite, email);

  const { companyId, clientAccessTier } = invite;
  const companyName = invite.companyName ?? textOrNull(input.fallbackCompanyName);
  const profile = {
    email,
    fullName,
    role: 'client',
    companyId,
    clientAccessTier,
    companyName,
    isPrimaryCompanyUser: false,
    isActive: true,
    companyInviteCode: inviteCode,
    createdViaInvite: true,
    membershipStatus: 'active',
    createdAt: serverTimestamp(),
    updatedAt: serverTimestamp(),
  };
  const acceptance = {
    status: 'accepted',
    acceptedAt: serverTimestamp(),
    acceptedByUid: uid,
    acceptedByEmail: email,
    updatedAt: serverTimestamp(),
  };
  await commitWrites(
    (batch) => {
      batch.set(doc(db, 'users', uid), profile);
      batch.update(doc(db, 'company_member_invites', inviteCode), acceptance);
    },
    async () => (await readRecord(`users/${uid}`))?.companyInviteCode === inviteCode,
  ).catch((error: unknown) => {
    const isRefused = codeOf(error) === 'permission-denied';
    throw isRefused ? new CompanyInviteError('invite_permission_denied') : error;
  });

  const label = fullName || email;
  const route = `/(admin)/clients/${uid}`;
  const notice = doc(collection(db, 'admin_notifications'));
  deliverWhenOnline((batch) =>
    batch.set(notice, {
      type: 'system',
      actionType: 'company_member_joined',
      title: 'New Company Member Joined',
      message: `${label} joined ${invite.companyName ?? 'a company'} via invite code ${inviteCode}.`,
      clientId: uid,
      companyId,
      read: false,
      route,
      createdAt: serverTimestamp(),
      updatedAt: serverTimestamp(),
    }),
  ).catch((error: unknown) => console.warn('Admin member join notification failed:', error));

  // A member from here on, whatever fails after it.
  const actorName = fullName || invite.displayName || email;
  queueAppAuditEvent({
    actorUid: uid,
    actorRole: 'client',
    actorName,
    actorEmail: email,
    companyId,
    companyName,
    clientId: uid,
    clientName: actorName,
    actionType: 'company_member_joined',
    actionLabel: 'Company member joined',
    entityType: 'user',
    entityId: uid,
    entityLabel: label,
    route,
    summary: `${label} joined ${invite.companyName ?? 'the company'}.`,
  });

  await ensureCompanyMemberNotificationRecipient({
    companyId,
    userId: uid,
    email,
    displayName: fullName || invite.displayName,
    visibilityTier: clientAccessTier,
    isActive: true,
    resetCategoriesForVisibility: true,
  });
}

/** The member keeps the sign-in account and the profile, but belongs to the company no longer. */
export async function removeCompanyMemberFromCompany(input: {
  userId: string;
  companyId: string;
  /** Pending invites to this address are revoked as well. */
  memberEmail?: string | null;
  removedBy?: string | null;
}): Promise<{ firestoreProfileRemoved: true; authAccountDeleted: false }> {
  const userId = normalizeText(input.userId);
  const companyId = normalizeText(input.companyId);
  const memberEmail = normalizeEmail(input.memberEmail);
  const removedBy = textOrNull(input.removedBy);
  if (!userId || !companyId) throw new Error('Company member could not be removed.');

  const member = await readMember(userId);
  if (!member) throw new Error('This company member could not be found.');
  if (member.role !== 'client' || member.companyId !== companyId) {
    throw new Error('This user is not linked to the selected company.');
  }
  if (member.isPrimaryCompanyUser) {
    throw new Error('The primary company user cannot be removed from this panel.');
  }

  const invites = memberEmail ? await listCompanyMemberInvites(companyId) : [];
  await commitWrites((batch) => {
    batch.update(doc(db, 'users', userId), {
      isActive: false,
      membershipStatus: 'removed',
      removedFromCompanyAt: serverTimestamp(),
      removedFromCompanyBy: removedBy,
      updatedAt: serverTimestamp(),
    });
    for (const invite of invites) {
      if (invite.status !== 'pending' || invite.email !== memberEmail) continue;
      batch.update(doc(db, 'company_member_invites', invite.id), revocation(removedBy));
    }
  });

  await switchOffMemberRecipient(companyId, userId, member.email).catch((error: unknown) =>
    console.warn('E-mails to a removed member could not be switched off:', error),
  );
  queueAppAuditEvent({
    actorUid: removedBy,
    companyId,
    companyName: member.companyName,
    clientId: userId,
    clientName: member.fullName,
    actionType: 'company_member_removed',
    actionLabel: 'Company member removed',
    entityType: 'user',
    entityId: userId,
    entityLabel: labelOf(member),
    route: '/(admin)/(tabs)/clients',
    summary: `${labelOf(member)} was removed from the company.`,
  });
  return { firestoreProfileRemoved: true, authAccountDeleted: false };
}

export async function revokeCompanyMemberInvite(code: string, revokedBy?: string | null): Promise<void> {
  const inviteCode = normalizeCompanyInviteCode(code);
  if (!inviteCode) throw new Error('Invite code is missing.');
  const invite = doc(db, 'company_member_invites', inviteCode);
  await changeRecords(async (transaction) => {
    const stored = (await transaction.get(invite)).data();
    // One that was used would read as revoked, while its person stays a member.
    if (!stored || normalizeInvite(inviteCode, stored).status !== 'pending') {
      throw new Error('This invite is no longer pending.');
    }
    transaction.update(invite, revocation(textOrNull(revokedBy)));
    return { result: null, mark: markIn(invite, ({ status }) => status === 'revoked') };
  });
  queueAppAuditEvent({
    actorUid: revokedBy,
    actionType: 'company_invite_revoked',
    actionLabel: 'Company invite revoked',
    entityType: 'company_member_invite',
    entityId: inviteCode,
    entityLabel: inviteCode,
    route: '/(admin)/(tabs)/clients',
    summary: `Invite ${inviteCode} was revoked.`,
  });
}

/** Changes what a member may see, or whether he is active. The e-mails to him follow. */
export async function updateCompanyMemberAccess(input: {
  userId: string;
  clientAccessTier?: ClientAccessTier;
  isActive?: boolean;
}): Promise<void> {
  const userId = normalizeText(input.userId);
  if (!userId) throw new Error('Company member is missing.');
  const member = await readMember(userId);
  if (!member) throw new Error('Company member could not be found.');

  const tier = input.clientAccessTier && normalizeCompanyAccessTier(input.clientAccessTier);
  const { isActive } = input;
  await commitWrites((batch) =>
    batch.update(doc(db, 'users', userId), {
      ...(tier && { clientAccessTier: tier }),
      ...(isActive !== undefined && { isActive }),
      updatedAt: serverTimestamp(),
    }),
  );
  queueAppAuditEvent({
    companyId: member.companyId,
    companyName: member.companyName,
    clientId: userId,
    clientName: member.fullName,
    actionType: 'company_member_access_updated',
    actionLabel: 'Company member access updated',
    entityType: 'user',
    entityId: userId,
    entityLabel: labelOf(member),
    route: `/(admin)/clients/${userId}`,
    summary: `${labelOf(member)} access settings were updated.`,
  });

  if (member.role === 'client' && member.companyId) {
    const recipientId = await ensureCompanyMemberNotificationRecipient({
      companyId: member.companyId,
      userId,
      email: member.email,
      displayName: member.fullName,
      visibilityTier: tier ?? member.clientAccessTier,
      isActive: isActive ?? member.isActive,
      resetCategoriesForVisibility: tier !== undefined,
    }).catch((error: unknown) => console.warn("A member's e-mails could not follow his access:", error));
    // Without a word, somebody who may no longer see amounts would go on being sent them.
    if (!recipientId && isValidEmail(member.email)) {
      throw new Error('The access was changed, but not the emails to this member. Please try again.');
    }
  }
}

async function readMember(userId: string): Promise<CompanyMember | null> {
  const stored = await readRecord(`users/${userId}`);
  return stored && toMember(stored);
}

function labelOf({ fullName, email }: CompanyMember): string {
  return fullName || email;
}

function revocation(revokedBy: string | null) {
  return { status: 'revoked', revokedBy, revokedAt: serverTimestamp(), updatedAt: serverTimestamp() };
}

/** Evenly spread below the bound: the bare remainder of a byte would favour the first few. */
function drawSecurely(bound: number): number {
  const byte = getRandomBytes(1)[0]!;
  return byte < 256 - (256 % bound) ? byte % bound : drawSecurely(bound);
}

async function drawUnusedCode(): Promise<string> {
  for (let tries = 0; tries < 8; tries += 1) {
    const code = buildInviteCode(drawSecurely);
    // oxlint-disable-next-line no-await-in-loop -- the next code is only drawn when this one is taken
    if ((await readRecord(`company_member_invites/${code}`)) === null) return code;
  }
  throw new Error('Unable to generate a unique invite code. Please try again.');
}

function toMember(stored: Row): CompanyMember {
  const role = stored.role || 'client';
  const isClient = role === 'client';
  const companyId = textOrNull(stored.companyId);
  return {
    id: stored.id,
    email: normalizeText(stored.email),
    fullName: normalizeText(stored.fullName),
    role,
    companyId: companyId ?? (isClient ? stored.id : null),
    clientAccessTier: normalizeCompanyAccessTier(stored.clientAccessTier),
    companyName: textOrNull(stored.companyName),
    isPrimaryCompanyUser:
      typeof stored.isPrimaryCompanyUser === 'boolean'
        ? stored.isPrimaryCompanyUser
        : isClient && (!companyId || companyId === stored.id),
    isActive: stored.isActive !== false,
    companyInviteCode: textOrNull(stored.companyInviteCode),
    createdViaInvite: stored.createdViaInvite === true,
    membershipStatus: stored.membershipStatus || 'active',
    removedFromCompanyAt: stored.removedFromCompanyAt,
    removedFromCompanyBy: textOrNull(stored.removedFromCompanyBy),
    createdAt: typeof stored.createdAt === 'string' ? stored.createdAt : toIsoText(stored.createdAt),
    updatedAt: typeof stored.updatedAt === 'string' ? stored.updatedAt : toIsoText(stored.updatedAt),
  };
}
