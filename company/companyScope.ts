import { type ClientAccessTier, readClientAccessTier } from '@/company/access/accessTiers';
import { normalizeText } from '@/values/text';

/** The ids that identify the records of a user's company. Each can be an empty string. */
export interface CompanyScope {
  companyId: string;
  /** Identifies older records, which contain a client user's id instead of the company's. */
  legacyClientId: string;
  uid: string;
}

/** Anything that identifies a user: a profile, or a record that names a client. */
export interface UserLike {
  id?: unknown;
  uid?: unknown;
  clientId?: unknown;
  companyId?: unknown;
  clientAccessTier?: unknown;
  role?: unknown;
}

/** The ids that identify a business record's owner. Older records only contain the client user's id, not the company's. */
export interface OwnedRecord {
  companyId?: unknown;
  clientId?: unknown;
  createdByUid?: unknown;
}

export function getCurrentUserUid(user?: UserLike | null, fallbackId?: unknown): string {
  return (
    normalizeText(user?.id) ||
    normalizeText(user?.uid) ||
    normalizeText(user?.clientId) ||
    normalizeText(fallbackId)
  );
}

/**
 * Returns the id of the user's company. A user without a `companyId` is the company's founder. The company then has the same id as
 * the user.
 */
export function getCurrentUserCompanyId(user?: UserLike | null, fallbackId?: unknown): string {
  return normalizeText(user?.companyId) || getCurrentUserUid(user, fallbackId);
}

export function getClientAccessTier(user?: UserLike | null): ClientAccessTier {
  return readClientAccessTier(user?.clientAccessTier);
}

export function isFullAccessClient(user?: UserLike | null): boolean {
  return getClientAccessTier(user) === 'full_access';
}

export function getCompanyScope(user?: UserLike | null, fallbackId?: unknown): CompanyScope {
  const uid = getCurrentUserUid(user, fallbackId);
  return { companyId: getCurrentUserCompanyId(user, uid), legacyClientId: uid, uid };
}

/**
 * Whether a record belongs to the user or to their company. Pass the user as `owner`, or pass the company's id as `owner` and the
 * user's id as `userId`.
 */
export function belongsToSameCompany(
  record: OwnedRecord | null | undefined,
  owner: UserLike | string | null | undefined,
  userId?: unknown,
): boolean {
  if (!record) return false;
  const scope =
    typeof owner === 'string'
      ? { companyId: owner.trim(), legacyClientId: normalizeText(userId), uid: normalizeText(userId) }
      : getCompanyScope(owner, userId);
  const clientId = normalizeText(record.clientId);
  return (
    isSameId(normalizeText(record.companyId), scope.companyId) ||
    isSameId(clientId, scope.legacyClientId) ||
    isSameId(clientId, scope.companyId) ||
    isSameId(normalizeText(record.createdByUid), scope.uid)
  );
}

function isSameId(one: string, other: string) {
  return one !== '' && one === other;
}
