import { normalizeText } from '@/values/text';

export interface CompanyOwner {
  companyName: string | null;
  fullName: string;
  email: string;
}

/** What a company's record says about its owner, kept up to date with the owner's profile. */
export function describeCompany({ companyName, fullName, email }: CompanyOwner) {
  return {
    name: normalizeText(companyName) || fullName || email || 'Tavrel Client',
    primaryContactName: fullName || null,
    primaryContactEmail: email || null,
    status: 'active',
  };
}

/** The rest of a new company's record. */
export const NEW_COMPANY_SETTINGS = {
  notificationSettings: {},
  notificationRecipients: [],
  defaultVisibilityPolicy: { commercialAccess: 'full_access_only' },
};
