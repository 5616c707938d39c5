import { query, where } from 'firebase/firestore';
import { normalizeCompanyAccessTier } from '@/company/access/accessTiers';
import type { ClientAccessTier } from '@/company/people';
import { recordsIn } from '@/records/places';
import { readRecord, readRecords } from '@/records/reads';
import type { Row } from '@/records/storedRecords';
import { toIsoText } from '@/values/storedTimes';
import { firstText, normalizeText, textOrNull } from '@/values/text';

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

/** The client users who belong to the company now: the primary user first, then active ones, then by name. */
export async function listCompanyMembers(companyId: unknown): Promise<CompanyMember[]> {
  const id = normalizeText(companyId);
  if (!id) return [];
  const rows = await readRecords(query(recordsIn('users'), where('companyId', '==', id)));
  const rank = (member: CompanyMember) => (member.isPrimaryCompanyUser ? 0 : member.isActive ? 1 : 2);
  return rows
    .map(toMember)
    .filter(({ role, membershipStatus }) => role === 'client' && membershipStatus !== 'removed')
    .sort(
      (one, other) => rank(one) - rank(other) || getMemberLabel(one).localeCompare(getMemberLabel(other)),
    );
}

export async function readMember(userId: string): Promise<CompanyMember | null> {
  const stored = await readRecord(`users/${userId}`);
  return stored && toMember(stored);
}

export function getMemberLabel({ fullName, email }: CompanyMember): string {
  return fullName || email;
}

function toMember(stored: Row<'users'>): CompanyMember {
  const role = firstText(stored.role, 'client');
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
    membershipStatus: firstText(stored.membershipStatus, 'active'),
    removedFromCompanyAt: stored.removedFromCompanyAt,
    removedFromCompanyBy: textOrNull(stored.removedFromCompanyBy),
    createdAt: typeof stored.createdAt === 'string' ? stored.createdAt : toIsoText(stored.createdAt),
    updatedAt: typeof stored.updatedAt === 'string' ? stored.updatedAt : toIsoText(stored.updatedAt),
  };
}
