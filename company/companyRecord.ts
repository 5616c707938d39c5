import type { Fields } from '@/values/recordShape';
import { firstText, normalizeText } from '@/values/text';

type StoredCompany = Fields<
  | 'name'
  /** Only on older companies, in place of a `name`. */
  | 'companyName'
  | 'primaryContactName'
  | 'primaryContactEmail'
  | 'primaryContactPhone'
  | 'status'
  | 'notificationRecipients'
>;

declare module '@/records/storedRecords' {
  interface StoredRecords {
    companies: StoredCompany;
  }
}

export interface CompanyOwner {
  companyName: string | null;
  fullName: string;
  email: string;
}

/** The fields of a company's record that follow its owner's profile, the name only until it has one. */
export function describeCompany({ companyName, fullName, email }: CompanyOwner) {
  return {
    name: normalizeText(companyName) || fullName || email || 'Tavrel Client',
    primaryContactName: fullName || null,
    primaryContactEmail: email || null,
    status: 'active',
  };
}

/** What a company is called. Empty where nothing names it. */
export function nameCompany(company: { name?: unknown; companyName?: unknown } | null | undefined): string {
  return firstText(company?.name, company?.companyName);
}

/**
 * A member's profile keeps a copy of his company's name, and a colleague may have renamed the company since. A profile that
 * names none stays so: the company's record then has the name of a person.
 */
export function findCompanyName(
  profile: { companyName?: unknown },
  company: { name?: unknown } | null | undefined,
): string {
  const own = normalizeText(profile.companyName);
  return own && (normalizeText(company?.name) || own);
}

/** The record of a new company; `now` is the time of the write. */
export function buildCompany<Time>(owner: CompanyOwner, now: Time) {
  return { ...describeCompany(owner), ...NEW_COMPANY_SETTINGS, createdAt: now, updatedAt: now };
}

/** What no profile says of it. */
export const NEW_COMPANY_SETTINGS = {
  notificationSettings: {},
  notificationRecipients: [],
  defaultVisibilityPolicy: { commercialAccess: 'full_access_only' },
};
